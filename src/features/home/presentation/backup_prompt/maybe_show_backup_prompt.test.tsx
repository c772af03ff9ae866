// @vitest-environment happy-dom

import { act, cleanup, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { CoinType } from '#/core/coins/coin_type';
import { ActiveWalletStore, activeWalletStoreToken } from '#/core/registry/active_wallet_store';
import { WalletRegistry } from '#/core/registry/wallet_registry';
import { BackupPromptStore, backupPromptStoreToken } from '#/core/wallet_data/backup_prompt_store';
import {
  type CloudCoverage,
  SeedBackupCheck,
  seedBackupCheckToken,
} from '#/core/wallet_data/seed_backup_check';
import type { FakeClock } from '#/platform/clock/fake_clock';
import { createFakeDevice } from '#/platform/fake_device';
import { sl } from '#/toolkit/locator';
import type { Router } from '#/toolkit/navigation/router';
import { tap } from '#/toolkit/navigation/testing/tap';
import { showRouter } from '../../testing/show_router';
import { maybeShowBackupPrompt } from './maybe_show_backup_prompt';

const day = 24 * 3_600_000;
/**
 * A cloud backup that is off and holds no seed, so the check finds that the wallet needs a backup.
 */
const uncovered: CloudCoverage = { enabled: false, covers: () => false };

let clock: FakeClock;
let wallets: ActiveWalletStore;
let prompts: BackupPromptStore;
let check: SeedBackupCheck;
/**
 * The check reads this variable each time it runs. A test can therefore put a pending promise here
 * and hold the check open until it resolves it.
 */
let cloud: PromiseWithResolvers<CloudCoverage>;
let router: Router;
let canShow: boolean;

beforeEach(async () => {
  vi.useFakeTimers();
  canShow = true;
  const device = createFakeDevice();
  clock = device.clock;
  const registry = new WalletRegistry(device.preferences);
  // Neither wallet has a confirmed backup. It takes two to tell the pause of one wallet from the
  // daily limit that all of them share.
  for (const id of ['a', 'b']) {
    await registry.add({ id, coin: CoinType.zano, displayName: id, createdAt: 0, backupConfirmed: false });
  }
  wallets = new ActiveWalletStore(device.preferences, registry);
  await wallets.write('a');
  prompts = new BackupPromptStore(device.preferences, clock);
  cloud = Promise.withResolvers();
  // Resolved from the start, so that a check runs straight through unless a test replaces the
  // promise.
  cloud.resolve(uncovered);
  check = new SeedBackupCheck(registry, () => cloud.promise);
  sl.registerSingleton(activeWalletStoreToken, wallets);
  sl.registerSingleton(backupPromptStoreToken, prompts);
  sl.registerSingleton(seedBackupCheckToken, check);
  router = showRouter('/settings', '/settings/view-seed', '/settings/cloud-backup');
});
afterEach(() => {
  cleanup();
  vi.useRealTimers();
  sl.reset();
});

/**
 * Moves the fake time by nothing, which still lets waiting promise callbacks run, inside act so
 * that React has drawn the result.
 */
const settle = () => act(() => vi.advanceTimersByTimeAsync(0));
/**
 * Does not await the prompt, whose promise resolves only when the sheet has closed; awaiting it
 * would hang the test.
 */
const ask = () => {
  void maybeShowBackupPrompt(router, () => canShow);
  return settle();
};
const isShown = () => router.routes.length > 1;

test('each wallet is asked about at once, then every 14 days, and all together once a day', async () => {
  await ask();
  expect(screen.getByText(/holds money now/)).toBeDefined();
  await tap('backup_prompt_close');
  clock.advance(day / 2);
  await ask();
  expect(isShown()).toBe(false);

  // The first prompt of b passes the daily limit, though a was asked only half a day ago.
  await wallets.write('b');
  await ask();
  expect(isShown()).toBe(true);
  await act(async () => router.pop());

  // Wallet a was asked at 0 and b at 0.5 days, so this is one millisecond short of 14 days after
  // a's prompt.
  clock.advance(13.5 * day - 1);
  await wallets.write('a');
  await ask();
  expect(isShown()).toBe(false);
  clock.advance(1);
  await ask();
  expect(isShown()).toBe(true);
  await act(async () => router.pop());

  // At 14.5 days b is due again, but a was asked half a day before. The shared limit holds b back
  // until day 15.
  await wallets.write('b');
  clock.advance(day / 2);
  await ask();
  expect(isShown()).toBe(false);
  clock.advance(day / 2);
  await ask();
  expect(isShown()).toBe(true);
});

test.each([
  ['backup_prompt_show_seed', '/settings/view-seed'],
  ['backup_prompt_cloud', '/settings/cloud-backup'],
])('%s leads to %s', async (key, location) => {
  await ask();
  await tap(key);
  expect(router.location.value?.path).toBe(location);
});

test.each([
  ['the seed is safe', () => cloud.resolve({ enabled: true, covers: () => true })],
  ['another page is in front', () => void router.push('/settings')],
  ['another wallet is open', () => void wallets.write('b')],
  [
    'the screen has something better to show',
    () => {
      canShow = false;
    },
  ],
])('%s when the check ends: nobody is asked, and the next time may ask', async (_, change) => {
  // Pending this time, so that the change happens between the start of the check and its end.
  cloud = Promise.withResolvers();
  await ask();
  change();
  // Does nothing in the case that has already resolved it, as a promise keeps its first result.
  cloud.resolve(uncovered);
  await settle();
  // isShown would not do here: the case that pushes the settings adds a route that is no sheet.
  expect(router.routes.filter(({ spec }) => spec.kind === 'overlay')).toEqual([]);
  // A prompt that did not appear must not be marked as shown, or the wallet would have to wait for
  // its next turn.
  expect(prompts.isFirst('a')).toBe(true);
});

test('one wallet is looked at once at a time, and again after a check that failed', async () => {
  const look = vi.spyOn(check, 'forWallet');
  const failing = Promise.withResolvers<never>();
  // Only the first call gets the failing promise; later ones reach the real check.
  look.mockReturnValueOnce(failing.promise);
  const first = maybeShowBackupPrompt(router, () => true);
  await ask();
  // The second request returned early, because the first still has the wallet in the set of those
  // being checked.
  expect(look).toHaveBeenCalledTimes(1);
  failing.reject(new Error('unreadable'));
  await expect(first).rejects.toThrow('unreadable');
  // The failed check has taken the wallet out of that set again, so this request gets through.
  await ask();
  expect(isShown()).toBe(true);
});
