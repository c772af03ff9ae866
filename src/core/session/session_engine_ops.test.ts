/*
 * Checks that `SessionEngineOps` looks up the wallet anew at each use: one instance is made before
 * any wallet is open and is kept while a wallet begins and goes again. The table then checks which
 * optional parts show through for different coins.
 */
import { expect, test } from 'vitest';
import { CoinType } from '../coins/coin_type';
import { WalletException } from '../error/exceptions';
import { FakeLifecycleWallet } from '../wallet/testing/fake_lifecycle_wallet';
import { SessionEngineOps } from './session_engine_ops';
import { WalletSessionManager } from './wallet_session_manager';

test('each call reaches the wallet that is open at that moment', async () => {
  const session = new WalletSessionManager();
  const engine = new SessionEngineOps(session);
  const page = { limit: 10, offset: 20 };
  const noEngine = new WalletException('No on-device wallet engine for the active session');
  await expect(engine.getTransfersPage(page)).rejects.toEqual(noEngine);
  expect([engine.ratePriced, engine.tokenDirectory]).toEqual([null, null]);

  const wallet = FakeLifecycleWallet.opened(CoinType.bitcoin);
  session.begin('bitcoin_1', wallet);
  await engine.getTransfersPage(page);
  expect(wallet.calls).toEqual([['getTransfersPage', page]]);
  // The wallet's own error has to come through as the very same object, hence `toBe`. The errors
  // for a missing engine are made afresh at each call and can only be equal.
  wallet.failNext('store', noEngine);
  await expect(engine.store()).rejects.toBe(noEngine);

  session.clearForSwitch();
  await expect(engine.store()).rejects.toEqual(noEngine);
});

// The flags stand for `ratePriced` and `tokenDirectory`. Where one is true, the getter must return
// the open wallet itself, not a wrapper; zano gets null for both.
test.each([
  [CoinType.zano, false, false],
  [CoinType.zcash, true, false],
  [CoinType.solana, true, true],
])('what a wallet of %s offers beyond that', (coin, ratePriced, tokenDirectory) => {
  const session = new WalletSessionManager();
  const wallet = FakeLifecycleWallet.opened(coin);
  session.begin('id', wallet);
  const engine = new SessionEngineOps(session);
  expect(engine.ratePriced).toBe(ratePriced ? wallet : null);
  expect(engine.tokenDirectory).toBe(tokenDirectory ? wallet : null);
});
