import type { Result } from '#/core/error/result';
import type { Payment, RecordPayment } from '#/core/payments/payment';
import { token } from '#/toolkit/locator';
import type { SwapPair } from './swap_pair';
import type { SwapPairGraph } from './swap_pair_graph';
import type { SwapQuote } from './swap_quote';

/** The wallet's half of a swap, signed. */
export interface SwapProposal {
  readonly rawProposalHex: string;
  readonly offerId: string;
}

export interface SwapResult {
  readonly txId: string;
  readonly status: string | null;
}

export interface SwapToAccept {
  /** Of the session in which the user confirmed. */
  readonly payment: Payment;
  readonly proposal: SwapProposal;
  /** Writes down what no chain tells later. */
  readonly record?: RecordPayment;
}

/** Swaps within Zano, between the open wallet and the swap server. */
export interface SwapRepository {
  getPairs(): Promise<Result<SwapPairGraph>>;
  getQuote(amount: bigint, pair: SwapPair): Promise<Result<SwapQuote>>;
  generateProposal(quote: SwapQuote): Promise<Result<SwapProposal>>;
  /**
   * A `BroadcastUncertainFailure`: the swap may be done. Null: the session has ended, and the wallet's next opening tells
   * what became of it.
   */
  acceptSwap(swap: SwapToAccept): Promise<Result<SwapResult> | null>;
}

export const swapRepositoryToken = token<SwapRepository>('SwapRepository');
