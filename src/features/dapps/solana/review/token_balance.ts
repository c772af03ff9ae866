import { jsonMember } from '#/core/utils/json_member';
import { wrappedSolMint } from '#/core/wallet/solana/solana_programs';
import { textOrNull } from '../effects/text_or_null';

/** An account's tokens as a node counts them. Each field is null where the node doesn't tell. */
export interface TokenBalance {
  /** The account's place in the transaction. */
  readonly accountIndex: number | null;
  readonly mint: string | null;
  readonly owner: string | null;
  readonly amount: bigint | null;
  readonly decimals: number | null;
}

export function tokenBalanceOf(entry: unknown): TokenBalance {
  const amount = jsonMember(entry, 'uiTokenAmount', 'amount');
  return {
    accountIndex: integerOrNull(jsonMember(entry, 'accountIndex')),
    mint: textOrNull(jsonMember(entry, 'mint')),
    owner: textOrNull(jsonMember(entry, 'owner')),
    amount: typeof amount === 'string' && /^-?\d+$/.test(amount) ? BigInt(amount) : null,
    decimals: integerOrNull(jsonMember(entry, 'uiTokenAmount', 'decimals')),
  };
}

/** Each token program has one. */
export const wrappedSolMints: readonly string[] = [
  wrappedSolMint,
  '9pan9bMn5HatX4EJdBwg9VgCa7Uz5HL8N1m5D3NdXejP',
];

export function isWrappedSol({ mint }: Pick<TokenBalance, 'mint'>): boolean {
  return mint !== null && wrappedSolMints.includes(mint);
}

/** Of the SOL in a token account, this much counts as tokens. The rest is its deposit. */
export function wrappedSolIn(balance: TokenBalance): bigint {
  return isWrappedSol(balance) ? (balance.amount ?? 0n) : 0n;
}

function integerOrNull(value: unknown): number | null {
  return Number.isInteger(value) ? Number(value) : null;
}
