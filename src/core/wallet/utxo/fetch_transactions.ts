import type { UtxoServer } from './utxo_server';
import type { UtxoState } from './utxo_state';

/**
 * Fetches what the histories name and the state doesn't have, and forgets what they no longer name. `now` is in
 * seconds.
 */
export async function fetchTransactions(server: UtxoServer, state: UtxoState, now: number): Promise<void> {
  const { blockTimes, firstSeen, transactions } = state;
  const entries = [...state.histories.values()].flat();
  const txids = new Set(entries.map(({ txid }) => txid));
  const heights = new Set(entries.flatMap(({ height }) => (height > 0 ? [height] : [])));
  const unconfirmed = new Set(entries.flatMap(({ height, txid }) => (height > 0 ? [] : [txid])));

  // Each right after its answer: a failure further on must not cost what is there.
  addAll(state, transactions, await server.transactions(missingIn(transactions, txids)));
  addAll(state, blockTimes, await server.blockTimes(missingIn(blockTimes, heights)));
  const newlySeen = missingIn(firstSeen, unconfirmed).map((txid) => [txid, now] as const);
  addAll(state, firstSeen, new Map(newlySeen));
  keepOnly(transactions, txids);
  keepOnly(blockTimes, heights);
  keepOnly(firstSeen, unconfirmed);
}

function missingIn<Key>(known: ReadonlyMap<Key, unknown>, wanted: ReadonlySet<Key>): Key[] {
  return [...wanted].filter((key) => !known.has(key));
}

function addAll<Key, T>(state: UtxoState, known: Map<Key, T>, added: ReadonlyMap<Key, T>): void {
  for (const [key, value] of added) {
    known.set(key, value);
    state.hasNews = true;
  }
}

/** Only what a history no longer names goes, which was news already. */
function keepOnly<Key>(known: Map<Key, unknown>, wanted: ReadonlySet<Key>): void {
  for (const key of known.keys()) {
    if (!wanted.has(key)) {
      known.delete(key);
    }
  }
}
