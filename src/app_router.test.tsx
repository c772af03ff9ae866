// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { VuvuDidodiDur } from './app';
import { createAppRouter } from './app_router';
import { profileVaultToken } from './core/profile/profile_vault';
import { init } from './injection_container';
import { createFakeDevice } from './platform/fake_device';
import { sl } from './toolkit/locator';
import type { Router } from './toolkit/navigation/router';

let router: Router;
let app: HTMLElement;

beforeEach(async () => {
  await init(createFakeDevice());
  router = createAppRouter();
  app = render(<VuvuDidodiDur router={router} />).container;
});
afterEach(async () => {
  cleanup();
  await Promise.resolve(); // State holders close a moment later.
  sl.reset();
});

async function open(location: string): Promise<void> {
  await act(async () => void router.push(location));
  await act(() => vi.dynamicImportSettled());
}
const topPage = () => app.querySelector('[data-route]:not([inert])')?.textContent;

async function typePin(pin: string): Promise<void> {
  for (const digit of pin) {
    await act(async () => fireEvent.keyDown(window, { key: digit }));
  }
}

test('the first wallet is added without a PIN, others only with the right one', async () => {
  await vi.waitFor(() => expect(router.location.value?.path).toBe('/onboarding'));
  await open('/onboarding/create?coin=zano');
  await vi.waitFor(() => expect(topPage()).toContain('Set your PIN'));

  await sl.get(profileVaultToken).writeSlot(0, '123456');
  await open('/onboarding/restore?coin=zano');
  await vi.waitFor(() => expect(topPage()).toContain('Adding a wallet needs the PIN'));
  await typePin('654321');
  await vi.waitFor(() => expect(topPage()).toContain('Incorrect PIN'));
  await vi.waitFor(async () => {
    await typePin('123456');
    expect(topPage()).toContain('Restore wallet');
  });
  await open('/onboarding/restore?coin=monero');
  await vi.waitFor(() => expect(topPage()).toContain('Restore wallet'));
});
