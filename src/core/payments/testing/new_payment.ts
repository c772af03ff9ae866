/*
 * Makes a Payment for tests from the wallet that is open in the given session manager. Fakes stand
 * in for whatever the test does not pass, and messages shown by the payment are collected in told.
 */
import { FakeAppLifecycle } from '#/platform/lifecycle/fake_app_lifecycle';
import { FakePreferences } from '#/platform/preferences/fake_preferences';
import type { AppPreferences } from '../../preferences/stored_keys';
import { ActiveProfile } from '../../profile/active_profile';
import { ScreenSession } from '../../session/screen_session';
import type { WalletSessionManager } from '../../session/wallet_session_manager';
import { Payment } from '../payment';
import { UnfinishedPaymentStore } from '../unfinished_payment_store';

interface PaymentWorld {
  readonly lifecycle?: FakeAppLifecycle;
  readonly preferences?: AppPreferences;
  readonly profile?: ActiveProfile;
  /** Gets what people who have left the screen are told. */
  readonly told?: string[];
  readonly session?: ScreenSession;
}

/** A payment of the open wallet. */
export function newPayment(sessions: WalletSessionManager, world: PaymentWorld = {}): Payment {
  // The defaults are made anew on each call. Two payments share their count of unfinished ones
  // only if the test passes both the same preferences.
  const { lifecycle = new FakeAppLifecycle(), preferences = new FakePreferences() } = world;
  const { profile = new ActiveProfile(), told = [], session } = world;
  const { wallet, walletId } = sessions;
  // Checked even if a session is passed, so a wallet must be open in any case.
  if (!wallet || walletId === null) {
    throw new Error('No wallet is open');
  }
  const show = (message: string) => {
    told.push(message);
    // Nothing is on a screen here, so the function given back has nothing to do.
    return () => {};
  };
  return new Payment(session ?? new ScreenSession(walletId, wallet, sessions), {
    lifecycle,
    profile,
    snackBars: { show },
    unfinished: new UnfinishedPaymentStore(preferences),
  });
}
