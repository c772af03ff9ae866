import type { Asset } from '#/core/assets/asset';
import type { CollectibleStandard } from './contract_reader';

/** Collectibles of one contract. */
export interface TokenPieces {
  readonly count: bigint;
  /** Which one; null for several. */
  readonly number: bigint | null;
}

/** What there is to say of a call that its data doesn't tell. */
export interface TokenDoubts {
  /** More can come of it than that: its contract is no token, or its receiver is told what to do with it. */
  readonly isOdd?: boolean;
  /** Its contract keeps collectibles, each of which is another one. */
  readonly isCollection?: boolean;
  /** Who may spend it is no contract. */
  readonly isForPerson?: boolean;
}

/** What a call asks of a token. Addresses are written as the chain writes them. */
export type TokenIntent = TokenDoubts &
  (
    | {
        readonly kind: 'tokenTransfer';
        readonly contract: string;
        /** As the wallet names the token, also one that it doesn't know. */
        readonly assetId: string;
        readonly to: string;
        readonly amount: bigint;
        /** Which of a collection, if there can be many of each. */
        readonly number?: bigint | null;
        /** What its contract has to know to hand it over. Left out: any token does. */
        readonly standard?: CollectibleStandard;
        /** Null for a token that the wallet doesn't know. */
        readonly token: Asset | null;
        /** What its contract says of such a one. Null: it has none. */
        readonly decimals?: number | null;
      }
    | {
        readonly kind: 'tokenApprove';
        readonly contract: string;
        readonly assetId: string;
        readonly spender: string;
        readonly amount: bigint;
        /** What it is for, should the contract keep collectibles. */
        readonly pieces?: TokenPieces | null;
        /** Which of a collection it is for, and nothing else. Null: several that somebody offers, or none. */
        readonly number?: bigint | null;
        /** It comes on top of the earlier one. */
        readonly adds?: boolean;
        readonly unlimited: boolean;
        readonly token: Asset | null;
        readonly decimals?: number | null;
      }
  );

export type TokenApproval = Extract<TokenIntent, { kind: 'tokenApprove' }>;

/** Anything that a transaction can do. */
export interface TransactionIntent {
  readonly kind: string;
  /**
   * What it does beside taking coins. Tokens of the first years take some with any call, and so do many collectibles: a
   * little of it hides neither an allowance nor a payment.
   */
  readonly ofToken?: TokenIntent | null;
}

/** What people are asked above all: what becomes of their tokens, also where the call takes coins as well. */
export function mainIntentOf<Intent extends TransactionIntent>(intent: Intent): Intent | TokenIntent {
  return intent.ofToken ?? intent;
}

export function isTokenIntent(intent: TransactionIntent): intent is TokenIntent {
  return intent.kind === 'tokenTransfer' || intent.kind === 'tokenApprove';
}
