import type { CoinType } from '#/core/coins/coin_type';
import type { WalletRecord } from '#/core/registry/wallet_record';
import { walletRegistryToken } from '#/core/registry/wallet_registry';
import { walletSessionManagerToken } from '#/core/session/wallet_session_manager';
import { sl } from '#/toolkit/locator';

/** The coin's wallets. Only who has entered the PIN sees others than the open one. */
export function visibleWallets(coin: CoinType): readonly WalletRecord[] {
  const { unlockedWith, walletId } = sl.get(walletSessionManagerToken);
  return sl
    .get(walletRegistryToken)
    .forCoin(coin)
    .filter(({ id }) => unlockedWith === 'pin' || id === walletId);
}

/** Whether another wallet of the coin could take the place of the open one. */
export function canSwitchWallet(coin: CoinType | null): boolean {
  const { unlockedWith, walletId } = sl.get(walletSessionManagerToken);
  return coin !== null && unlockedWith === 'pin' && visibleWallets(coin).some(({ id }) => id !== walletId);
}
