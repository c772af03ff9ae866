import { nativeAsset } from '#/core/assets/native_asset';
import { VerifiedAssets } from '#/core/assets/verified_assets';
import { CoinType } from '#/core/coins/coin_type';
import { AppLogger } from '#/core/utils/logger';
import type { GetBalances } from '#/core/wallet_data/get_balances';
import type { PrivatePayScope } from './private_pay_scope';

/** Reads what there is to spend. While that can't be read, the last answer stays. */
export async function loadFunds(pay: PrivatePayScope, getBalances: Pick<GetBalances, 'call'>): Promise<void> {
  const balances = await getBalances.call();
  if (!balances.ok) {
    AppLogger.w(`PrivatePay: balances unavailable: ${balances.failure.message}`);
    return;
  }
  const unlocked = (id: string) => balances.value.get(id)?.unlocked ?? 0n;
  pay.change({
    tdusdBalance: unlocked(VerifiedAssets.tdUsd.id),
    zanoBalance: unlocked(nativeAsset(CoinType.zano).id),
  });
}
