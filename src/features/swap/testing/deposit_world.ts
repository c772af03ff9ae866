import type { CoinType } from '#/core/coins/coin_type';
import type { Payment } from '#/core/payments/payment';
import { newPayment } from '#/core/payments/testing/new_payment';
import { WalletSessionManager } from '#/core/session/wallet_session_manager';
import { FakeLifecycleWallet } from '#/core/wallet/testing/fake_lifecycle_wallet';
import { loadSettings } from './load_settings';

/** The contracts to which deposits go, until the test ends. */
export async function pinRouters(routers: {
  readonly ethereum?: string;
  readonly tron?: string;
}): Promise<void> {
  const { ethereum = '', tron = '' } = routers;
  await loadSettings({ BRIDGE_ETHEREUM_ROUTER: ethereum, BRIDGE_TRON_ROUTER: tron });
}

/** A wallet whose calls the test answers, with a payment of its session. */
export function scriptedWallet<Calls extends object>(
  coin: CoinType,
  calls: Calls,
): { readonly payment: Payment; readonly sessions: WalletSessionManager } {
  const sessions = new WalletSessionManager();
  sessions.begin('wallet_1', Object.assign(FakeLifecycleWallet.opened(coin), calls));
  return { sessions, payment: newPayment(sessions) };
}
