/*
 * Compiles instructions into the wire bytes of a Solana transaction that nobody has signed yet;
 * its signature slots hold zeros.
 */
import {
  type Address,
  appendTransactionMessageInstructions,
  type Blockhash,
  compileTransaction,
  createTransactionMessage,
  getTransactionEncoder,
  type Instruction,
  setTransactionMessageFeePayer,
  setTransactionMessageLifetimeUsingBlockhash,
} from '@solana/kit';

interface PageTransaction {
  readonly steps: readonly Instruction[];
  readonly feePayer: Address;
  readonly blockhash: string;
  readonly version?: 0 | 'legacy';
}

/** What a page gives the wallet to sign. */
export function solanaPageTransaction({
  blockhash,
  feePayer,
  steps,
  version = 0,
}: PageTransaction): Uint8Array {
  // The calls run from the inside out: version, fee payer, blockhash, then the steps.
  // `lastValidBlockHeight` can be 0 because it is not part of the encoded bytes.
  const message = appendTransactionMessageInstructions(
    steps,
    setTransactionMessageLifetimeUsingBlockhash(
      { blockhash: blockhash as Blockhash, lastValidBlockHeight: 0n },
      setTransactionMessageFeePayer(feePayer, createTransactionMessage({ version })),
    ),
  );
  return new Uint8Array(getTransactionEncoder().encode(compileTransaction(message)));
}
