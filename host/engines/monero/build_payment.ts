import type { MoneroTxWallet, MoneroWalletFull } from 'monero-ts';
import type { SignedTransaction } from './signed_transaction';

export interface BuiltTransaction extends SignedTransaction {
  /** For the library, which keeps with it what only the sender can know, such as the transaction's secret key. */
  readonly metadata: string;
}

/** A payment that is built and signed. One with many inputs takes several transactions. */
export interface BuiltPayment {
  readonly amount: bigint;
  readonly fee: bigint;
  readonly transactions: readonly BuiltTransaction[];
}

/**
 * 0.1 XMR for a transaction; the largest that blocks take costs half of it at most. The library pays whatever the daemon
 * says, and that may be anybody on the way to it.
 */
export const highestFee = 100_000_000_000n;

/** The amount 0 sends all there is. */
export async function buildPayment(
  wallet: MoneroWalletFull,
  amount: bigint,
  address: string,
): Promise<BuiltPayment> {
  const order = { accountIndex: 0, address, relay: false };
  const built = await (amount === 0n
    ? wallet.sweepUnlocked(order)
    : wallet.createTxs({ ...order, amount, canSplit: true })
  ).catch((error: Error) => {
    throw new Error(
      error.message.replace('not enough unlocked money', 'not enough money in the unlocked balance'),
    );
  });
  if (built.some((each) => each.getFee() > highestFee)) {
    throw new Error("the daemon asks for a fee that can't be right; try another node");
  }
  return {
    amount: built.reduce((sum, each) => sum + each.getOutgoingAmount(), 0n),
    fee: built.reduce((sum, each) => sum + each.getFee(), 0n),
    transactions: built.map(transactionOf),
  };
}

function transactionOf(built: MoneroTxWallet): BuiltTransaction {
  return {
    hash: built.getHash(),
    hex: built.getFullHex() ?? '',
    coins: built.getInputs().map((input) => input.getKeyImage().getHex()),
    cost: built.getOutgoingAmount() + built.getFee(),
    metadata: built.getMetadata(),
  };
}
