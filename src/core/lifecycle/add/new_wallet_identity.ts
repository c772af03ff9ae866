import { AppConstants } from '#/config/app_constants';
import type { DeviceClock } from '#/platform/clock/device_clock';
import type { CoinType } from '../../coins/coin_type';
import type { WalletRegistry } from '../../registry/wallet_registry';
import type { CreateWalletParams } from './create_wallet_params';

export type NewWalletIdentity = Pick<CreateWalletParams, 'coin' | 'walletId' | 'displayName' | 'createdAt'>;

/** For a page that makes a wallet. It keeps the identity for its retries; the next page gets another one. */
export function newWalletIdentity(
  coin: CoinType,
  registry: WalletRegistry,
  clock: Pick<DeviceClock, 'now'>,
): NewWalletIdentity {
  let createdAt = clock.now();
  // After the clock was set back, an id could be that of an older wallet, whose files would be replaced.
  while (registry.byId(AppConstants.walletIdFor(coin, createdAt))) {
    createdAt += 1;
  }
  const walletId = AppConstants.walletIdFor(coin, createdAt);
  return { coin, walletId, displayName: registry.suggestDisplayName(coin), createdAt };
}
