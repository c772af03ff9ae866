import type { Asset } from '#/core/assets/asset';
import type { CompanionPermission } from '#/core/dapps/dapp_permission_store';
import { DappApprovalRequest, type DappRequester } from '../frame/dapp_approval_request';

export interface CompanionAmountLine {
  /** Decimal. */
  readonly amount: string;
  readonly ticker: string;
  /** For an asset that the app doesn't know: anybody can give theirs a famous name. */
  readonly unverifiedId: string | null;
}

export interface CompanionTransferDestination {
  readonly address: string;
  readonly amount: CompanionAmountLine;
  readonly isGateway: boolean;
}

/** What the person is asked to allow, with all that it costs and gives away. */
export type CompanionSpending =
  | {
      readonly kind: 'transfer';
      readonly destinations: readonly CompanionTransferDestination[];
      /** Of all destinations: the largest may stand far below the others. Null when there is only one. */
      readonly total: CompanionAmountLine | null;
      readonly fee: CompanionAmountLine;
      readonly comment: string | null;
    }
  | {
      readonly kind: 'ionicSwap';
      readonly send: CompanionAmountLine;
      readonly receive: CompanionAmountLine;
      /** Who can accept the proposal; empty for anybody. */
      readonly counterparty: string;
      /** Until when they can, in seconds since the epoch; 0 for ever. */
      readonly expires: number;
      readonly fee: CompanionAmountLine;
    }
  | {
      readonly kind: 'swapAccept';
      readonly send: CompanionAmountLine;
      readonly receive: CompanionAmountLine;
    }
  | { readonly kind: 'messageSign'; readonly message: string; readonly isSignIn: boolean }
  | {
      readonly kind: 'alias';
      readonly alias: string;
      readonly price: CompanionAmountLine;
      readonly fee: CompanionAmountLine;
    }
  | {
      readonly kind: 'whitelistAdd';
      readonly fullName: string;
      readonly ticker: string;
      readonly unverifiedId: string | null;
    }
  | {
      readonly kind: 'burn';
      readonly amount: CompanionAmountLine;
      readonly payment: CompanionTransferDestination | null;
      readonly fee: CompanionAmountLine;
      /** What goes onto the chain with it, such as where a bridge is to pay; null when there is nothing. */
      readonly entries: string | null;
    };

export class CompanionAccessRequest extends DappApprovalRequest {
  constructor(
    requester: DappRequester,
    readonly permissions: readonly CompanionPermission[],
  ) {
    super(requester);
  }
}

export class CompanionSpendRequest extends DappApprovalRequest {
  constructor(
    requester: DappRequester,
    readonly spending: CompanionSpending,
    /** The person has approved about the same before. */
    readonly isRepeated = false,
    /** Those that the wallet shows already. */
    readonly known: readonly Asset[] = [],
  ) {
    super(requester);
  }
}
