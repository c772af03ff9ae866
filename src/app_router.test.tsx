// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { VuvuDidodiDur } from './app';
import { createAppRouter } from './app_router';
import { profileVaultToken } from './core/profile/profile_vault';
import { loadSettings } from './features/swap/testing/load_settings';
import { init } from './injection_container';
import { createFakeDevice } from './platform/fake_device';
import { sl } from './toolkit/locator';
import type { Router } from './toolkit/navigation/router';

/**
 * Both are made anew for each test, as the locator is emptied after it.
 */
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
  // The push itself is not waited for. Pages load their code when they are opened, so the imports
  // are what must settle before the test looks at the page.
  await act(async () => void router.push(location));
  await act(() => vi.dynamicImportSettled());
}
/**
 * Pages beneath the top one stay in the document but are inert, so a search of the whole app could
 * find text that nobody can reach.
 */
const topPage = () => app.querySelector('[data-route]:not([inert])')?.textContent;

/** A machine that does much else at once takes its time. */
const patience = { timeout: 15_000 };
const seeOnTop = (text: string) => vi.waitFor(() => expect(topPage()).toContain(text), patience);

/** Types it as soon as the keypad begins anew. */
async function typePin(pin: string): Promise<void> {
  // The dot for the next digit is the first one only while nothing is typed. After a wrong PIN,
  // digits sent too early would meet the old entry.
  await vi.waitFor(
    () => expect(app.querySelector('[data-route]:not([inert]) [data-dot="next"]:first-child')).not.toBeNull(),
    patience,
  );
  for (const digit of pin) {
    // One act for each digit, so that the keypad has taken it in before the next one comes.
    await act(async () => fireEvent.keyDown(window, { key: digit }));
  }
}

test('the first wallet is added without a PIN, others only with the right one', async () => {
  // The splash page's redirect is asynchronous. A page opened before it ends could be replaced by
  // it.
  await vi.waitFor(() => expect(router.location.value?.path).toBe('/onboarding'), patience);
  await open('/onboarding/create?coin=zano');
  await seeOnTop('Set your PIN');

  // From here on there is a PIN, so the same kind of page asks for it.
  await sl.get(profileVaultToken).writeSlot(0, '123456');
  await open('/onboarding/restore?coin=zano');
  await seeOnTop('Adding a wallet needs the PIN');
  await typePin('654321');
  await seeOnTop('Incorrect PIN');
  await typePin('123456');
  await seeOnTop('Restore wallet');
  // No PIN is typed for this second page: it has to open without asking again.
  await open('/onboarding/restore?coin=monero');
  await seeOnTop('Restore wallet');
});

test.each([
  { ramp: 'off', order: {}, path: '/' },
  { ramp: 'on', order: undefined, path: '/' },
  { ramp: 'on', order: {}, path: '/moonpay' },
])('MoonPay’s page is there for an order only: $ramp, $order, $path', async ({ order, path, ramp }) => {
  await vi.waitFor(() => expect(router.location.value?.path).toBe('/onboarding'), patience);
  await loadSettings({ RAMP: ramp });
  // An empty object is an order too, since only its presence is tested. The redirect works at
  // once, so the location can be read on the next line.
  void router.push('/moonpay', order);
  expect(router.location.value?.path).toBe(path);
});
