/*
 * Lays out the unlock screen from its props: the wallet pill in the bar and below it the prompt
 * for PIN or biometrics. It keeps no state of its own. Input goes up through the callbacks, and
 * the outcome comes back as a new `state`.
 */
import type { CoinType } from '#/core/coins/coin_type';
import { FingerprintIcon } from '#/design_system/icons/first_icons';
import { FaceIdMark } from '#/design_system/pin/face_id_mark';
import { PinBiometricGate } from '#/design_system/pin/pin_biometric_gate';
import { GlassScaffold } from '#/design_system/surfaces/glass_scaffold';
import { coinLogo } from '#/design_system/theme/coin_pictures';
import { UnlockMessages } from '#/l10n/unlock_messages';
import type { UnlockState } from './unlock_state';
import styles from './unlock_view.module.css';
import { UnlockWalletPill } from './unlock_wallet_pill';

interface UnlockViewProps {
  readonly state: UnlockState;
  /**
   * Null if there is no active wallet record; the pill then asks to choose one.
   */
  readonly walletName: string | null;
  readonly coin: CoinType | null;
  readonly onPin: (pin: string) => void;
  readonly onBiometric: () => void;
  readonly onSwitchWallet: () => void;
}

/**
 * Busy includes 'unlocked', so the prompt doesn't accept input again between the success and the
 * change of page. Each kind other than 'face' gets the fingerprint, even the initial 'none'.
 */
export function UnlockView({ state, walletName, coin, onPin, onBiometric, onSwitchWallet }: UnlockViewProps) {
  return (
    <GlassScaffold
      appBar={
        <header className={styles.bar}>
          <UnlockWalletPill walletName={walletName} coin={coin} onTap={onSwitchWallet} />
        </header>
      }
    >
      <PinBiometricGate
        hero
        logoAsset={coinLogo(coin)}
        title={UnlockMessages.welcomeBack}
        subtitle={UnlockMessages.enterPin}
        busy={state.status !== 'prompt'}
        busyLabel={UnlockMessages.unlocking}
        biometricChecked={state.biometricChecked}
        biometricAvailable={state.biometricAvailable}
        biometricFailed={state.biometricFailed}
        errorMessage={state.errorMessage}
        cooldown={state.pinCooldown}
        biometricIcon={state.biometricKind === 'face' ? FaceIdMark : FingerprintIcon}
        onBiometric={onBiometric}
        onCompleted={onPin}
      />
    </GlassScaffold>
  );
}
