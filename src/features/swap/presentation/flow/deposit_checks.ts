import { chainCapabilities } from '#/config/chain_capabilities';
import type { AssetBalance } from '#/core/assets/asset_balance';
import { nativeAsset } from '#/core/assets/native_asset';
import { CoinType } from '#/core/coins/coin_type';
import type { Failure } from '#/core/error/failures';
import { NativeFeeShortfallFailure } from '#/core/error/native_fee_shortfall';
import { CoinProtocol } from '#/core/money/coin_protocol';
import type { WalletBase } from '#/core/wallet/lifecycle_wallet';
import { SwapFailureMessages } from '#/l10n/swap_failure_messages';
import { type DepositDraft, draftBlocker } from '../../domain/fees/draft_blocker';

export interface DepositToCheck extends DepositDraft {
  readonly balances: ReadonlyMap<string, AssetBalance>;
}

/** Why the wallet could not pay the deposit, as far as it can be known before there is an order. */
export async function depositBlocker(wallet: WalletBase, deposit: DepositToCheck): Promise<Failure | null> {
  const { coin } = wallet;
  const { asset, balances } = deposit;
  const native = nativeAsset(coin);
  const isToken = asset.id !== native.id;
  if (coin === CoinType.zano) {
    const unlocked = balances.get(native.id)?.unlocked ?? 0n;
    return isToken && unlocked < CoinProtocol.maxFeeReserveAtomic(coin)
      ? new NativeFeeShortfallFailure(
          SwapFailureMessages.notEnoughForTokenFee(native.ticker, asset.ticker),
          native,
        )
      : null;
  }
  // Only Zcash's own coin can lack more than money.
  return isToken || chainCapabilities[coin.name].shieldedPools ? draftBlocker(wallet, deposit) : null;
}
