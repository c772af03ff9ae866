/*
 * Runs transactions in LiteSVM and reports each as a `TransactionRun`, with the accounts it names
 * before and after. `execute` keeps the effects and `simulate` doesn't, but both first resolve the
 * addresses through `#scopeOf` and read the outcome through `readResult`. All accounts live in the
 * one LiteSVM instance, which the setters change directly, without a transaction. The caller has
 * to set the time for each block before it executes transactions in it.
 */
import type { Address, EncodedAccount, MaybeEncodedAccount } from '@solana/kit';
import { Clock, EpochRewards, FailedTransactionMetadata, LiteSVM, type TransactionMetadata } from 'litesvm';
import { epochAt, slotsPerEpoch } from './chain_figures';
import { readLookupTable } from './lookup_table';
import { nobody } from './nobody';
import { type TransactionError, transactionErrorOf } from './transaction_error';
import type { LoadedAddresses, WireTransaction } from './wire_transaction';

/** What a transaction did, or would do. */
export interface TransactionRun {
  /**
   * Null if it succeeded.
   */
  readonly error: TransactionError | null;
  /** All that the transaction names, those from lookup tables last. */
  readonly addresses: readonly Address[];
  readonly loaded: LoadedAddresses;
  /** In the order of the addresses. */
  readonly before: readonly MaybeEncodedAccount[];
  /**
   * Matches `before` index by index, so the two can be compared pairwise. For a failed simulation
   * it is the same list as `before`.
   */
  readonly after: readonly MaybeEncodedAccount[];
  readonly logs: readonly string[];
  readonly unitsConsumed: number;
  readonly innerInstructions: ReturnType<TransactionMetadata['innerInstructions']>;
}

/** The network's own runtime, which has accounts and programs, but no blocks. */
export class SolanaRuntime {
  // It knows one blockhash and few transactions. Whoever has blocks judges both.
  readonly #runtime = new LiteSVM().withBlockhashCheck(false).withTransactionHistory(0n).withNativeMints();

  account(address: Address): MaybeEncodedAccount {
    return this.#runtime.getAccount(address);
  }

  accountsOf(program: Address): readonly EncodedAccount[] {
    return this.#runtime.getProgramAccounts(program);
  }

  setAccount(account: EncodedAccount): void {
    this.#runtime.setAccount(account);
  }

  rentFor(dataLength: number): bigint {
    return this.#runtime.minimumBalanceForRentExemption(BigInt(dataLength));
  }

  setTime(slot: number, seconds: number): void {
    const epoch = BigInt(epochAt(slot));
    // When the epoch began, reckoned back at 0.4 seconds a slot: 1000 slots into the epoch, that
    // is 400 seconds ago.
    const start = BigInt(seconds - Math.floor((slot % slotsPerEpoch) * 0.4));
    this.#runtime.setClock(new Clock(BigInt(slot), start, epoch, epoch + 1n, BigInt(seconds)));
  }

  /** While it pays out what stakes have earned, the stake program refuses all changes. */
  get isPayingRewards(): boolean {
    return this.#runtime.getEpochRewards().active;
  }

  set isPayingRewards(isPaying: boolean) {
    // Only the last value varies, and it is the one that the getter reads back.
    this.#runtime.setEpochRewards(new EpochRewards(0n, 1n, nobody, 0n, 0n, 0n, isPaying));
  }

  execute(wire: WireTransaction): TransactionRun {
    // Must come before sending, which changes the accounts: read later, `before` would equal
    // `after`, and no change would be noticed.
    const scope = this.#scopeOf(wire);
    const result = this.#runtime.sendTransaction(wire.transaction);
    const after = scope.addresses.map((address) => this.account(address));
    return { ...scope, ...readResult(result), after };
  }

  /** Changes nothing. */
  simulate(
    wire: WireTransaction,
    { checksSignatures }: { readonly checksSignatures: boolean },
  ): TransactionRun {
    const scope = this.#scopeOf(wire);
    // This switches the shared runtime, not just this call. The `finally` below turns checks on
    // again even if something throws, or later transactions would run with unchecked signatures.
    this.#runtime.withSigverify(checksSignatures);
    try {
      const result = this.#runtime.simulateTransaction(wire.transaction);
      if (result instanceof FailedTransactionMetadata) {
        return { ...scope, ...readResult(result), after: scope.before };
      }
      const changed = new Map(result.postAccounts().map((account) => [account.address, account]));
      const after = scope.addresses.map((address, index): MaybeEncodedAccount => {
        const account = changed.get(address);
        // Accounts that the result doesn't list stay as they were.
        if (!account) {
          return scope.before[index] ?? { exists: false, address };
        }
        // An account without lamports no longer exists on Solana, so one that was emptied is told
        // as missing.
        return account.lamports > 0n
          ? { ...account, data: new Uint8Array(account.data), exists: true }
          : { exists: false, address };
      });
      return { ...scope, ...readResult(result.meta()), after };
    } finally {
      this.#runtime.withSigverify(true);
    }
  }

  #scopeOf({ message }: WireTransaction) {
    // Legacy messages have no such field, and then nothing is loaded.
    const tables = ('addressTableLookups' in message && message.addressTableLookups) || [];
    const take = (kind: 'readonlyIndexes' | 'writableIndexes') =>
      tables.flatMap((lookup) => {
        const listed = this.#addressesIn(lookup.lookupTableAddress);
        // With a table of [A, B], index 1 gives B. An index past the end, or a table that doesn't
        // exist, adds nothing.
        return lookup[kind].flatMap((index) => listed[index] ?? []);
      });
    const loaded = { writable: take('writableIndexes'), readonly: take('readonlyIndexes') };
    // The network's own order: the message's accounts, then the writable ones of all tables, then
    // the readonly ones. Indexes in instructions and errors count along this list, so it mustn't
    // be sorted or rid of duplicates.
    const addresses = [...message.staticAccounts, ...loaded.writable, ...loaded.readonly];
    return { addresses, loaded, before: addresses.map((address) => this.account(address)) };
  }

  #addressesIn(table: Address): readonly Address[] {
    const account = this.account(table);
    return account.exists ? readLookupTable(account.data) : [];
  }
}

function readResult(result: TransactionMetadata | FailedTransactionMetadata) {
  const failed = result instanceof FailedTransactionMetadata;
  // A failure wraps the same metadata as a success, so logs and units are there either way.
  const meta = failed ? result.meta() : result;
  return {
    error: failed ? transactionErrorOf(result) : null,
    logs: meta.logs(),
    unitsConsumed: Number(meta.computeUnitsConsumed()),
    innerInstructions: meta.innerInstructions(),
  };
}
