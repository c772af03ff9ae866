/*
 * Checks that two overlapping calls of `confirmWalletDeletion` lead to a single dialog.
 */
import { afterEach, expect, test } from 'vitest';
import { type DecoyProfiles, decoyProfilesToken } from '#/core/profile/decoy_profiles';
import { WalletSessionManager } from '#/core/session/wallet_session_manager';
import { sl } from '#/toolkit/locator';
import { Router } from '#/toolkit/navigation/router';
import { confirmWalletDeletion } from './confirm_wallet_deletion';

afterEach(() => sl.reset());

test('a second tap while the decoys are being counted asks nothing', async () => {
  // Held open so that both calls have noted the home route as the top one before either goes on.
  const counted = Promise.withResolvers<number>();
  const decoys: Partial<DecoyProfiles> = { decoysLostWithLastWallet: () => counted.promise };
  sl.registerSingleton(decoyProfilesToken, decoys as DecoyProfiles);
  const router = new Router({
    routes: [{ path: '/', name: 'home', build: () => null }],
    buildError: () => null,
  });
  router.go('/');
  const wallet = { id: 'zano_1', name: 'Savings' };
  const ask = () => confirmWalletDeletion(wallet, { isClosed: false }, new WalletSessionManager(), router);
  const answers = [ask(), ask()];
  counted.resolve(0);
  expect(await answers[1]).toBe(false);
  // Home and one dialog. The first call pushed it, so the second found another route on top and
  // answered false.
  expect(router.routes.length).toBe(2);
  router.pop(true);
  expect(await answers[0]).toBe(true);
});
