/*
 * Lets the PIN gate be tried by hand with made-up answers, none of which ever unlocks anything.
 * The digits of a completed PIN choose how long the check takes and whether a wait follows; the
 * biometric key is always refused after two seconds. Since `biometricFailed` is set throughout,
 * the gate never prompts by itself.
 */
import { useState } from 'react';
import { PinCooldown } from '#/core/security/pin_cooldown';
import { StorageMessages } from '#/l10n/storage_messages';
import { delay } from '#/toolkit/timers';
import { GlassScaffold } from '../surfaces/glass_scaffold';
import { FaceIdMark } from './face_id_mark';
import { PinBiometricGate } from './pin_biometric_gate';

/** 1s are checked for long, 2s bring a wait, 3s one that the device is to blame for, all others are wrong at once. */
export default function Unlocking() {
  const [isBusy, setBusy] = useState(false);
  const [errorMessage, setErrorMessage] = useState<string | null>(null);
  const [cooldown, setCooldown] = useState<PinCooldown | null>(null);
  // The old message and wait are cleared before the delay, so the same text appears afresh after
  // each attempt. While busy, the gate takes no digits.
  const check = async (milliseconds: number, wait: number, deviceTrouble: string | null = null) => {
    setBusy(true);
    setErrorMessage(null);
    setCooldown(null);
    await delay(milliseconds);
    setBusy(false);
    setErrorMessage('Incorrect PIN.');
    setCooldown(PinCooldown.forWait(wait, deviceTrouble));
  };
  return (
    <GlassScaffold appBar={<header className="app-bar" style={{ background: 'none' }} />}>
      <PinBiometricGate
        hero
        title="Welcome back"
        subtitle="Enter your PIN"
        busyLabel="Unlocking…"
        busy={isBusy}
        errorMessage={errorMessage}
        cooldown={cooldown}
        biometricChecked
        biometricAvailable
        biometricFailed
        biometricIcon={FaceIdMark}
        onBiometric={() => void check(2_000, 0)}
        onCompleted={(pin) => {
          // "222222" is checked for 50 ms and then brings a wait of 30 seconds; "333333" does the
          // same but also passes the storage message as the reason. "111111" stays busy for a
          // minute and brings no wait.
          const isRefused = pin === '333333';
          const wait = pin === '222222' || isRefused ? 30_000 : 0;
          void check(pin === '111111' ? 60_000 : 50, wait, isRefused ? StorageMessages.keyMissing : null);
        }}
      />
    </GlassScaffold>
  );
}
