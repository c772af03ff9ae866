import { DappApprovalRequest, type DappRequester } from '../frame/dapp_approval_request';
import type { ProviderPrompter } from '../frame/provider_bridge';
import type { DappMessageRequest } from '../frame/provider_requests';
import type { SolanaTransactionReview } from './review/solana_transaction_review';
import type { SolanaDappRefusal } from './solana_dapp_refusal';
import type { SolanaSignIn } from './solana_sign_in';

export class SolanaSignInApproval extends DappApprovalRequest {
  constructor(
    requester: DappRequester,
    readonly signIn: SolanaSignIn,
    /** The site doesn't know the wallet yet. */
    readonly connects: boolean,
  ) {
    super(requester);
  }
}

/** "open": it can still arrive. "paid": it was a payment, which has arrived or never will. */
export type SolanaEarlierFate = 'open' | 'paid';

export class SolanaTransactionApproval extends DappApprovalRequest {
  constructor(
    requester: DappRequester,
    /** One for each transaction, in the page's order. */
    readonly reviews: readonly SolanaTransactionReview[],
    /** What became of one that does the same and was signed before. Null: there was none that matters. */
    readonly earlier: SolanaEarlierFate | null = null,
  ) {
    super(requester);
  }
}

/** Asks for nothing: it tells what the wallet has refused. */
export class SolanaRefusalNotice extends DappApprovalRequest {
  override readonly isNotice = true;

  constructor(
    requester: DappRequester,
    readonly refusal: SolanaDappRefusal,
  ) {
    super(requester);
  }
}

type Ask<Request> = (request: Request) => Promise<boolean | null>;

export interface SolanaPrompter extends ProviderPrompter {
  readonly askToSignMessage: Ask<DappMessageRequest>;
  readonly askToSignIn: Ask<SolanaSignInApproval>;
  readonly askForTransactions: Ask<SolanaTransactionApproval>;
  /** Resolves when it has been read. */
  readonly showRefusal: Ask<SolanaRefusalNotice>;
}
