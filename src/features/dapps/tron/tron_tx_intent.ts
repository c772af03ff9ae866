import type { TokenIntent } from '../tokens/token_intent';

/** What people decide on. Addresses are in Base58. */
export type TronTxIntent =
  | { readonly kind: 'trxTransfer'; readonly to: string; readonly amount: bigint }
  | {
      readonly kind: 'trc10Transfer';
      readonly tokenId: string;
      readonly to: string;
      readonly amount: bigint;
    }
  | TokenIntent
  | {
      readonly kind: 'contractCall';
      readonly contract: string;
      readonly callValue: bigint;
      /** "0xa9059cbb"; null for data too short to name a function. */
      readonly selector: string | null;
      /** In hexadecimal, without "0x". */
      readonly data: string;
      readonly ofToken?: TokenIntent | null;
    };
