/*
 * Answers questions about the chain as of one viewer's height. The slot is read from the viewer at
 * each access and passed along with lookups of accounts, transactions and blockhashes, so a node
 * that lags gets older answers from the same chain. Validators, rewards, rent and simulation are
 * asked for without a slot. refusalOf judges a transaction by that same height, and submit hands
 * it to the chain unless the viewer drops it.
 */
import type { Address, EncodedAccount, MaybeEncodedAccount } from '@solana/kit';
import { blockhashLifetime, slotsWithoutBlock } from './chain_figures';
import type { LandedTransaction, SolanaChain } from './solana_chain';
import type { StakeReward } from './stake_rewards';
import type { TransactionError } from './transaction_error';
import type { Validator } from './validators';
import type { WireTransaction } from './wire_transaction';

export interface SolanaViewer {
  /** The latest slot that it has heard of. */
  readonly height: number;
  /** It takes transactions and passes them on to nobody. */
  readonly dropsTransactions: boolean;
}

/** The chain as one node knows it, which may be behind. */
export class SolanaView {
  readonly #chain: SolanaChain;
  readonly #viewer: SolanaViewer;

  constructor(chain: SolanaChain, viewer: SolanaViewer) {
    this.#chain = chain;
    this.#viewer = viewer;
  }

  get slot(): number {
    return this.#viewer.height;
  }

  get blockHeight(): number {
    return this.slot - slotsWithoutBlock;
  }

  get latestBlockhash() {
    return {
      blockhash: this.#chain.blockhashAt(this.slot),
      lastValidBlockHeight: this.blockHeight + blockhashLifetime,
    };
  }

  /** Newest first. */
  get transactions(): readonly LandedTransaction[] {
    return this.#chain.transactionsAt(this.slot);
  }

  /**
   * An arrow function in a field keeps its `this` when it is handed over bare, as
   * SolanaSubscriptions.tell does with describeAccount. A plain method would lose it there.
   */
  readonly account = (address: Address): MaybeEncodedAccount => this.#chain.accountAt(address, this.slot);

  accountsOf(program: Address): readonly EncodedAccount[] {
    return this.#chain.accountsAt(program, this.slot);
  }

  get validators(): readonly Validator[] {
    return this.#chain.validators;
  }

  /** By stake account. */
  rewardsOf(epoch: number): ReadonlyMap<Address, StakeReward> {
    return this.#chain.rewards.paidFor(epoch);
  }

  landed(signature: string): LandedTransaction | null {
    const transaction = this.#chain.landed(signature);
    // What landed after this node's slot is still unknown to it: at slot 100, a transaction from
    // slot 101 gives null.
    return transaction && transaction.slot <= this.slot ? transaction : null;
  }

  knowsBlockhash(blockhash: string): boolean {
    return this.#chain.knowsBlockhash(blockhash, this.slot);
  }

  /** Why no block would take it, whatever it does. */
  refusalOf({ message, transaction }: WireTransaction): TransactionError | null {
    // Also without its signatures.
    const bytes = Buffer.from(new Uint8Array(transaction.messageBytes));
    const isSame = ({ wire }: LandedTransaction) =>
      bytes.equals(new Uint8Array(wire.transaction.messageBytes));
    // This comes before the blockhash check, so a repeated transaction is reported as processed
    // even when its blockhash is no longer known.
    if (this.transactions.some(isSame)) {
      return 'AlreadyProcessed';
    }
    return this.knowsBlockhash(message.lifetimeToken) ? null : 'BlockhashNotFound';
  }

  simulate: SolanaChain['simulate'] = (wire, options) => this.#chain.simulate(wire, options);

  submit(wire: WireTransaction): void {
    // A dropped transaction raises no error, so the caller can't tell it from one that was passed
    // on.
    if (!this.#viewer.dropsTransactions) {
      this.#chain.submit(wire);
    }
  }

  rentFor(dataLength: number): bigint {
    return this.#chain.rentFor(dataLength);
  }

  /** As most answers have it. */
  inContext<Value>(value: Value) {
    return { context: { apiVersion: '3.1.0', slot: this.slot }, value };
  }
}
