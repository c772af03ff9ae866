/*
 * Follows payments through building, refusal, sending, leaving and locking, and checks after each
 * step whether the open wallet still counts as needed. A real session manager runs over a fake
 * wallet.
 */
import { expect, test } from 'vitest';
import { CoinType } from '../coins/coin_type';
import { TransactionException } from '../error/transaction_errors';
import { ScreenSession } from '../session/screen_session';
import { WalletSessionManager } from '../session/wallet_session_manager';
import { FakeLifecycleWallet } from '../wallet/testing/fake_lifecycle_wallet';
import { OpenPayments } from './open_payments';
import { newPayment } from './testing/new_payment';

/**
 * Stands for a screen that merely shows the wallet: being active there isn't enough to count as
 * paying.
 */
class ShowingSession extends ScreenSession {
  override readonly onlyShows = true;
}

test('a wallet is needed while somebody fills in, confirms or sends a payment', async () => {
  const wallet = FakeLifecycleWallet.opened(CoinType.solana);
  const sessions = new WalletSessionManager();
  sessions.begin('solana_1', wallet);
  const payments = new OpenPayments();
  const build = () => wallet.buildUnstake('stake');

  const atHome = payments.add(
    newPayment(sessions, { session: new ShowingSession('solana_1', wallet, sessions) }),
  );
  expect(payments.areUnderWay).toBe(false);
  // From here the built transaction waits for a yes, and that counts on any screen.
  await atHome.build(build);
  expect(payments.areUnderWay).toBe(true);
  wallet.failNext('commit', new TransactionException('refused'));
  await atHome.send();
  expect(payments.areUnderWay).toBe(true); // It can be sent again.
  await atHome.send();
  expect(payments.areUnderWay).toBe(false);

  const onItsScreen = payments.add(newPayment(sessions));
  expect(payments.areUnderWay).toBe(true);
  await onItsScreen.build(build);
  const leaving = wallet.holdNext('commit');
  const sending = onItsScreen.send();
  // Leaving ends the active screen, but the session is still open and the send is still counted,
  // so the wallet is needed until the commit ends.
  onItsScreen.leave();
  expect(payments.areUnderWay).toBe(true);
  leaving.resolve();
  await sending;
  expect(payments.areUnderWay).toBe(false);

  payments.add(newPayment(sessions));
  // Nothing was built here, so the active session alone made it count, and the lock ends that.
  sessions.lock();
  expect(payments.areUnderWay).toBe(false);
});
