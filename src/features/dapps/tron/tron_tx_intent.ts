import type { Asset } from '#/core/assets/asset';

/** What a call asks of a token. */
export type TronTokenIntent =
  | {
      readonly kind: 'tokenTransfer';
      readonly contract: string;
      readonly to: string;
      readonly amount: bigint;
      /** Which of a collection, if there can be many of each. */
      readonly number?: bigint | null;
      /** Null for a token that the wallet doesn't know. */
      readonly token: Asset | null;
      /** What its contract says of such a one. Null: it has none. */
      readonly decimals?: number | null;
    }
  | {
      readonly kind: 'tokenApprove';
      readonly contract: string;
      readonly spender: string;
      readonly amount: bigint;
      /** It comes on top of the earlier one. */
      readonly adds?: boolean;
      readonly unlimited: boolean;
      readonly token: Asset | null;
      readonly decimals?: number | null;
    };

/** What people decide on. Addresses are in Base58. */
export type TronTxIntent =
  | { readonly kind: 'trxTransfer'; readonly to: string; readonly amount: bigint }
  | {
      readonly kind: 'trc10Transfer';
      readonly tokenId: string;
      readonly to: string;
      readonly amount: bigint;
    }
  | TronTokenIntent
  | {
      readonly kind: 'contractCall';
      readonly contract: string;
      readonly callValue: bigint;
      /** "0xa9059cbb"; null for data too short to name a function. */
      readonly selector: string | null;
      /** In hexadecimal, without "0x". */
      readonly data: string;
      /** What it does beside taking TRX: a little of that hides neither an allowance nor a payment. */
      readonly ofToken?: TronTokenIntent | null;
    };
