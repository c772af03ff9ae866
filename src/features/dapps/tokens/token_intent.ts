import type { Asset } from '#/core/assets/asset';

/** What a call asks of a token. Addresses are written as the chain writes them. */
export type TokenIntent =
  | {
      readonly kind: 'tokenTransfer';
      readonly contract: string;
      /** As the wallet names the token, also one that it doesn't know. */
      readonly assetId: string;
      readonly to: string;
      readonly amount: bigint;
      /** Which of a collection, if there can be many of each. */
      readonly number?: bigint | null;
      /** Null for a token that the wallet doesn't know. */
      readonly token: Asset | null;
    }
  | {
      readonly kind: 'tokenApprove';
      readonly contract: string;
      readonly assetId: string;
      readonly spender: string;
      readonly amount: bigint;
      /** It comes on top of the earlier one. */
      readonly adds?: boolean;
      readonly unlimited: boolean;
      readonly token: Asset | null;
    };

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
