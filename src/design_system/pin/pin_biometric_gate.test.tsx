// @vitest-environment happy-dom
import { act, cleanup, render } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { PinCooldown } from '#/core/security/pin_cooldown';
import { FingerprintIcon } from '../icons/icons';
import { PinBiometricGate, type PinBiometricGateProps } from './pin_biometric_gate';

afterEach(cleanup);

/**
 * Shared by both tests and never reset. The second one counts from 0, which holds because the
 * first unmounts before its frame comes, and unmounting cancels the prompt.
 */
const onBiometric = vi.fn();
/**
 * By default everything allows a prompt, so a test names only what it wants otherwise.
 */
const gate = (props: Partial<PinBiometricGateProps>) => (
  <PinBiometricGate
    title="Welcome back"
    subtitle="Enter your PIN"
    busyLabel="Unlocking…"
    busy={false}
    errorMessage={null}
    cooldown={null}
    biometricChecked
    biometricAvailable
    biometricFailed={false}
    biometricIcon={FingerprintIcon}
    onBiometric={onBiometric}
    onCompleted={() => {}}
    {...props}
  />
);
/**
 * Requested after the component's own frame, so a prompt that was due has been made by the time
 * this resolves.
 */
const nextFrame = () => act(() => new Promise<void>((resolve) => requestAnimationFrame(() => resolve())));

// A cooldown is still passed here, yet the message shows, since the gate puts it in the place of
// the subtitle.
test('after a wait the PIN is still said to be wrong', () => {
  const { getByText } = render(gate({ errorMessage: 'Incorrect PIN.', cooldown: new PinCooldown(0) }));
  expect(getByText('Incorrect PIN.', { selector: '[data-key=pin_message]' })).toBeTruthy();
});

test('biometrics are asked for once without a tap, as soon as that makes sense', async () => {
  const { container, rerender } = render(gate({ biometricChecked: false }));
  const key = () => container.querySelector('[data-key=pin_key_biometric]');
  await nextFrame();
  expect([onBiometric.mock.calls.length, key()]).toEqual([0, null]);
  rerender(gate({ busy: true }));
  await nextFrame();
  expect(onBiometric).not.toHaveBeenCalled();
  // The first pass prompts. Going busy and back makes a prompt possible again, but the gate
  // remembers that it has asked, so the count stays at one.
  for (const busy of [false, true, false]) {
    rerender(gate({ busy }));
    await nextFrame();
    expect(onBiometric).toHaveBeenCalledOnce();
  }
  expect(key()).not.toBeNull();
});
