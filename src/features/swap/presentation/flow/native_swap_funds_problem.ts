/*
 * Finds the first thing a Zano wallet can't cover for a swap and gives the sentence for it. When
 * ZANO itself is swapped, amount and fee are one need on one balance; otherwise the asset's amount
 * is looked at first and the ZANO fee second, so a lack of both is told as a lack of the asset.
 */
import type { Asset } from '#/core/assets/asset';
import type { AssetBalance } from '#/core/assets/asset_balance';
import { nativeAsset } from '#/core/assets/native_asset';
import { CoinType } from '#/core/coins/coin_type';
import { AmountFormatter } from '#/core/money/amount_formatter';
import { SwapFailureMessages } from '#/l10n/swap_failure_messages';

export interface FundsToCheck {
  /** Null: they couldn't be read. */
  readonly balances: ReadonlyMap<string, AssetBalance> | null;
  /** In ZANO. */
  readonly fee: bigint;
  readonly asset: Asset;
  readonly amount: bigint;
}

/** What a Zano wallet lacks for a swap. Null: nothing, as far as anybody knows. */
export function nativeSwapFundsProblem({ amount, asset, balances, fee }: FundsToCheck): string | null {
  const zano = nativeAsset(CoinType.zano);
  const isZano = asset.id === zano.id;
  const needs: readonly (readonly [Asset, bigint])[] = isZano
    ? [[zano, amount + fee]]
    : [
        [asset, amount],
        [zano, fee],
      ];
  // A balance that wasn't read, or has no entry, stands in as exactly the need, so `need < need`
  // is false and it blocks nothing.
  const missing = needs.find(([{ id }, need]) => (balances?.get(id)?.unlocked ?? need) < need);
  if (!missing) {
    return null;
  }
  const [{ id, ticker }, need] = missing;
  // With need 5, unlocked 2 and total 6, waiting is enough. With total 4 it isn't, and the texts
  // below apply.
  if ((balances?.get(id)?.total ?? 0n) >= need) {
    return SwapFailureMessages.stillConfirming(ticker);
  }
  if (id === asset.id && !isZano) {
    return SwapFailureMessages.notEnough(ticker);
  }
  const feeText = AmountFormatter.format(fee, zano);
  return isZano
    ? SwapFailureMessages.notEnoughWithFee(ticker, feeText)
    : SwapFailureMessages.notEnoughForFee(ticker, feeText);
}
