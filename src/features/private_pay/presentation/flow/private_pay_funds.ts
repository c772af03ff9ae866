/*
 * Loads the spendable and locked TDUSD and ZANO balances into the payment's state. A failed read
 * is logged and changes nothing, so callers needn't handle an error.
 */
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
  const tdusd = balances.value.get(VerifiedAssets.tdUsd.id);
  const zano = balances.value.get(nativeAsset(CoinType.zano).id);
  // An asset missing from the answer counts as zero. Locked is what the total holds beyond the
  // unlocked part: 10 in total with 7 unlocked gives 3.
  pay.change({
    tdusdBalance: tdusd?.unlocked ?? 0n,
    zanoBalance: zano?.unlocked ?? 0n,
    tdusdLocked: tdusd ? tdusd.total - tdusd.unlocked : 0n,
    zanoLocked: zano ? zano.total - zano.unlocked : 0n,
  });
}
