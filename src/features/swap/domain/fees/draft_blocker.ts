import type { Asset } from '#/core/assets/asset';
import { type Failure, WordedFailure } from '#/core/error/failures';
import { NativeFeeShortfallException } from '#/core/error/native_fee_shortfall';
import {
  InsufficientFundsException,
  PendingTransactionException,
  type TransactionException,
} from '#/core/error/transaction_errors';
import { AppLogger } from '#/core/utils/logger';
import { capabilityOf } from '#/core/wallet/capability_of';
import type { WalletBase } from '#/core/wallet/lifecycle_wallet';
import type { PendingTransaction } from '#/core/wallet/pending_transaction';
import { SaplingParamsPrerequisite } from '#/core/wallet/send_prerequisite';
import { feeProbeAddressFor } from './fee_probe_address_for';

export interface DepositDraft {
  readonly asset: Asset;
  readonly amount: bigint;
  /** The wallet's own. */
  readonly address: string;
}

/** Lets the wallet build a deposit to nobody, and send nothing. Gives why it refuses, when that is about its funds. */
export async function draftBlocker(
  wallet: WalletBase,
  { address, amount, asset }: DepositDraft,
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
