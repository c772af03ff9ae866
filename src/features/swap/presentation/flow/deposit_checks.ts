import { chainCapabilities } from '#/config/chain_capabilities';
import type { Asset } from '#/core/assets/asset';
import type { AssetBalance } from '#/core/assets/asset_balance';
import { nativeAsset } from '#/core/assets/native_asset';
import { CoinType } from '#/core/coins/coin_type';
import { type Failure, WordedFailure } from '#/core/error/failures';
import { NativeFeeShortfallException, NativeFeeShortfallFailure } from '#/core/error/native_fee_shortfall';
import {
  InsufficientFundsException,
  PendingTransactionException,
  type TransactionException,
} from '#/core/error/transaction_errors';
import { CoinProtocol } from '#/core/money/coin_protocol';
import { AppLogger } from '#/core/utils/logger';
import { capabilityOf } from '#/core/wallet/capability_of';
import type { WalletBase } from '#/core/wallet/lifecycle_wallet';
import type { PendingTransaction } from '#/core/wallet/pending_transaction';
import { SaplingParamsPrerequisite } from '#/core/wallet/send_prerequisite';
import { SwapStateMessages } from '#/l10n/swap_state_messages';
import { feeProbeAddressFor } from '../../domain/fees/fee_probe_address_for';

export interface DepositToCheck {
  readonly asset: Asset;
  readonly amount: bigint;
  /** The wallet's own. */
  readonly address: string;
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
          SwapStateMessages.notEnoughForTokenFee(native.ticker, asset.ticker),
          native,
        )
      : null;
  }
  // Only Zcash's own coin can lack more than money.
  return isToken || chainCapabilities[coin.name].shieldedPools ? draftBlocker(wallet, deposit) : null;
}

/** Lets the wallet build the deposit to nobody, and send nothing. */
async function draftBlocker(
  wallet: WalletBase,
  { address, amount, asset }: DepositToCheck,
): Promise<Failure | null> {
  const ratePriced = capabilityOf(wallet, 'RatePricedEngineOps');
  const destination = feeProbeAddressFor(wallet.coin, address);
  if (!ratePriced || destination === '') {
    return null;
  }
  let draft: PendingTransaction | null = null;
  try {
    const { normal: feeRate } = await ratePriced.estimateFeeRates();
    draft = await ratePriced.buildRatePricedTransfer({ amount, asset, destination, feeRate });
    return draft.prerequisite ? new WordedFailure(SaplingParamsPrerequisite.refusal) : null;
  } catch (error) {
    if (isRefusal(error)) {
      return error.toFailure();
    }
    AppLogger.w(`Swap: deposit fee preflight was inconclusive, letting the send decide: ${error}`);
    return null;
  } finally {
    await draft?.discard(); // Or its coins are missing when the deposit is built.
  }
}

/** The deposit itself would meet the same. */
function isRefusal(error: unknown): error is TransactionException {
  const kinds = [NativeFeeShortfallException, PendingTransactionException, InsufficientFundsException];
  return kinds.some((kind) => error instanceof kind);
}
