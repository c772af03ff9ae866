import { isAssociatedTokenAccount } from '#/core/wallet/solana/is_associated_token_account';
import type { TokenBalance } from './token_balance';

/** Whether an account can never have other tokens, also when another transaction closes it and opens it anew. */
export function isFixedAccount(address: string, { mint, owner }: TokenBalance): boolean {
  return mint !== null && owner !== null && isAssociatedTokenAccount(address, mint, owner);
}
