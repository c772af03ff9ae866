import type { TokenPieces } from './decode_eth_calldata';

export const everything = 2n ** 256n - 1n;

/** How much of a token somebody gives away. */
export interface Gift {
  readonly token: string;
  readonly amount: bigint;
  /** If its contract keeps collectibles. */
  readonly pieces?: TokenPieces | null;
}

/**
 * What whoever has the signature can do with it.
 * - allowance: take as much, in place of what was allowed earlier.
 * - once: take as much a single time.
 * - payment: send as much to the party.
 */
export interface TokenEffect {
  readonly kind: 'allowance' | 'once' | 'payment';
  readonly party: string;
  readonly gifts: readonly Gift[];
  /** More can come of it. */
  readonly isPart?: boolean;
  /** So it can if the wallet doesn't know the token. */
  readonly canPose?: boolean;
  /** In ether, what somebody gets at least for the gifts. Null: nobody can tell. */
  readonly price?: bigint | null;
}

/** Have a contract take a call as if its owner had sent it. */
interface CallEffect {
  readonly kind: 'call';
  readonly from: string;
  readonly to: string;
  readonly data: string;
  readonly isPart?: boolean;
}

export type SignatureEffect = TokenEffect | CallEffect;
