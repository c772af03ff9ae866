/*
 * Looks at the node's height and at the ledger every half second until the signal aborts, and
 * turns what is new into messages. A changed tip is told first, then the wallet's own transactions
 * above it. An error of `tip` ends the watch.
 */
import type { ZcashMempoolMessage } from '#/platform/engines/zcash_calls';
import { waitOrAbort } from '../wait_or_abort';
import type { Ledger } from './ledger';
import type { PracticeWallet } from './practice_wallet';
import type { Coin, Transaction } from './transaction';
import { ownAddresses } from './wallet_view';

const lookMs = 500;

interface WatchOptions {
  readonly ledger: Ledger;
  readonly tip: () => Promise<number>;
  readonly onMessage: (message: ZcashMempoolMessage) => void;
  readonly signal: AbortSignal;
}

/** Tells of each new block, and of the wallet's own transactions that wait for the next one. */
export async function watchMempool(
  wallet: PracticeWallet,
  { ledger, onMessage, signal, tip }: WatchOptions,
): Promise<void> {
  const owners = ownAddresses(wallet.account);
  let height = 0;
  let told = new Set<Transaction>();
  while (!signal.aborted) {
    const latest = await tip();
    if (latest !== height) {
      height = latest;
      // Forgets what was told, so a transaction that still waits is told again after each new
      // height.
      told = new Set();
      onMessage({ kind: 'height', height });
    }
    const waiting = [...owners].flatMap((owner) =>
      ledger.transactionsOf(owner).filter((transaction) => transaction.height > latest),
    );
    // One that touches two of the wallet's addresses is in the list twice; the set leaves one.
    for (const transaction of new Set(waiting)) {
      if (!told.has(transaction)) {
        told.add(transaction);
        onMessage(describe(transaction, owners));
      }
    }
    await waitOrAbort(lookMs, signal);
  }
}

/**
 * Own coins that go in count as negative, those that come out as positive, and strangers' coins
 * are left out. With 100 spent and 30 back as change the amount is -70.
 */
function describe({ id, inputs, outputs }: Transaction, owners: ReadonlySet<string>): ZcashMempoolMessage {
  const isOwn = ({ owner }: Coin) => owners.has(owner);
  const notes = [
    ...inputs.filter(isOwn).map(({ amount }) => ({ account: 1, value: -amount, memo: '' })),
    ...outputs.filter(isOwn).map(({ amount, memo }) => ({ account: 1, value: amount, memo })),
  ];
  return {
    kind: 'transaction',
    txid: id,
    amounts: [{ account: 1, amount: notes.reduce((sum, { value }) => sum + value, 0n) }],
    notes,
  };
}
