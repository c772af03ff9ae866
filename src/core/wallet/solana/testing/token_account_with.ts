import { type Address, type EncodedAccount, lamports } from '@solana/kit';
import { AccountState, getTokenEncoder } from '@solana-program/token-2022';
import { unusedSolanaAddress } from '../../../address/codecs/unused_solana_address';
import { token2022Program, tokenProgram } from '../solana_programs';

interface HeldTokens {
  readonly amount: bigint;
  readonly mint: string;
  readonly owner: string;
  /** It is a token of the newer program that takes a fee. */
  readonly takesFee?: boolean;
}

/** A token account in a place of its own, where no wallet would open it. */
export function tokenAccountWith({ amount, mint, owner, takesFee = false }: HeldTokens): EncodedAccount {
  const data = getTokenEncoder().encode({
    mint: mint as Address,
    owner: owner as Address,
    amount,
    delegate: null,
    state: AccountState.Initialized,
    isNative: null,
    delegatedAmount: 0n,
    closeAuthority: null,
    extensions: takesFee ? [{ __kind: 'TransferFeeAmount', withheldAmount: 0n }] : null,
  });
  return {
    address: unusedSolanaAddress() as Address,
    data: new Uint8Array(data),
    executable: false,
    lamports: lamports(3_000_000n),
    programAddress: (takesFee ? token2022Program : tokenProgram) as Address,
    space: BigInt(data.length),
  };
}
