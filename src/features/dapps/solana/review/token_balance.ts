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

/** The tokens in one account of the transaction. */
export function tokensAt(
  address: string,
  balances: readonly TokenBalance[],
  accountKeys: readonly string[],
): TokenBalance | undefined {
  return balances.find(({ accountIndex }) => accountKeys[accountIndex ?? -1] === address);
}

/** Of the SOL in a token account, what doesn't count as tokens. `balances` has the SOL of all accounts. */
export function depositIn(tokens: TokenBalance, balances: readonly bigint[]): bigint {
  const wrapped = isWrappedSol(tokens) ? (tokens.amount ?? 0n) : 0n;
  return (balances[tokens.accountIndex ?? -1] ?? 0n) - wrapped;
}

function integerOrNull(value: unknown): number | null {
  return Number.isInteger(value) ? Number(value) : null;
}
