/*
 * Tests `handleWalletTap` with a real router and session but a fake wallet. The helper `tap`
 * answers each dialog as soon as it is pushed and returns, in order, the dialogs shown and the
 * calls made on the list. The expected arrays therefore check the order of the questions as well
 * as the outcome. The session is shared by the taps within a test and made anew for the next.
 */
import { afterEach, beforeEach, expect, test } from 'vitest';
import { CoinType } from '#/core/coins/coin_type';
import { recoveryOpenApproved } from '#/core/lifecycle/open/recovery_open_approved';
import { WalletRecord } from '#/core/registry/wallet_record';
import { PendingSwitch } from '#/core/session/pending_switch';
import { WalletSessionManager } from '#/core/session/wallet_session_manager';
import { FakeLifecycleWallet } from '#/core/wallet/testing/fake_lifecycle_wallet';
import { sl } from '#/toolkit/locator';
import { Router } from '#/toolkit/navigation/router';
import { SnackBars, snackBarsToken } from '#/toolkit/overlays/snack_bars';
import { handleWalletTap } from './handle_wallet_tap';

const record = new WalletRecord({ id: 'zano_2', coin: CoinType.zano, displayName: 'Zano', createdAt: 1 });
const unfinished = record.copyWith({ restorePending: true });

let session: WalletSessionManager;

beforeEach(() => {
  session = new WalletSessionManager();
  sl.registerSingleton(snackBarsToken, new SnackBars());
});
// The snack bars are cleared first, as they can't be looked up any more after the reset.
afterEach(() => {
  sl.get(snackBarsToken).clear();
  sl.reset();
});

/** Taps the wallet and answers the questions; tells what was asked and what became of it. */
async function tap(tapped: Partial<Parameters<typeof handleWalletTap>[0]>, ...answers: boolean[]) {
  const did: string[] = [];
  const router = new Router({
    routes: [{ path: '/wallets', name: 'wallets', build: () => null }],
    buildError: () => null,
    observers: [
      ({ kind, route }) => {
        // Ordinary pages are passed over; only dialogs count as questions. Each takes the next
        // answer from the list, so the answers must be given in the order of asking.
        if (kind === 'push' && route.spec.kind === 'overlay') {
          did.push(route.spec.name);
          route.close(answers.shift());
        }
      },
    ],
  });
  router.go('/wallets');
  await handleWalletTap(
    { record, isActive: false, isLocked: false, ...tapped },
    {
      isClosed: false,
      unlock: (id) => did.push(`unlock ${id}`),
      switchTo: (id) => did.push(`switch to ${id}`),
    },
    session,
    router,
  );
  return did;
}

/**
 * Puts another wallet, in the middle of its restore scan, into the session, so that leaving it
 * needs the user's consent.
 */
const scanning = () => {
  const wallet = FakeLifecycleWallet.opened(CoinType.zano);
  wallet.isRestoreScanActive = true;
  session.begin('zano_1', wallet);
};
/**
 * Names of the two dialogs' routes, by which `tap` records them.
 */
const [mustRecover, stopsRecovery] = ['This wallet needs to recover', 'Stop the recovery?'];

test('a locked list leads to the PIN, and an approval counts for one unlock', async () => {
  // The active wallet still leads to the PIN here, because the app is locked and the session has
  // no wallet.
  expect(await tap({ isLocked: true, isActive: true })).toEqual(['unlock zano_2']);
  expect(recoveryOpenApproved.take()).toBe(false);
  expect(await tap({ isLocked: true, record: unfinished }, false)).toEqual([mustRecover]);
  expect(recoveryOpenApproved.take()).toBe(false);
  expect(await tap({ isLocked: true, record: unfinished }, true)).toEqual([mustRecover, 'unlock zano_2']);
  // Taking the approval uses it up: the first take gives true, the second false.
  expect([recoveryOpenApproved.take(), recoveryOpenApproved.take()]).toEqual([true, false]);
});

test('an unlocked list switches when the user agrees to all that stops or starts', async () => {
  expect(await tap({ isActive: true })).toEqual([]);
  expect(await tap({})).toEqual(['switch to zano_2']);
  scanning();
  expect(await tap({}, false)).toEqual([stopsRecovery]);
  // The question about the running scan comes first; the one about the tapped wallet follows only
  // after a yes.
  expect(await tap({ record: unfinished }, true, false)).toEqual([stopsRecovery, mustRecover]);
  expect(await tap({ record: unfinished }, true, true)).toEqual([
    stopsRecovery,
    mustRecover,
    'switch to zano_2',
  ]);
  // No approval is left behind, since an unlocked list switches directly and sets none.
  expect(recoveryOpenApproved.take()).toBe(false);
});

test('one switch at a time', async () => {
  session.beginPendingSwitch(new PendingSwitch({ walletId: 'zano_1', coin: CoinType.zano }));
  expect(await tap({})).toEqual([]);
  expect(sl.get(snackBarsToken).current?.message).toBe('Still opening a wallet…');
  session.begin('zano_1', FakeLifecycleWallet.opened(CoinType.zano));
  // Beginning the session ends the pending switch, and with it the message, which would otherwise
  // outlast the opening it speaks of.
  expect(sl.get(snackBarsToken).isLeaving).toBe(true);
});
