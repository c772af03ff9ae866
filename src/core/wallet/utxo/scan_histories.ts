import { bytesToHex } from '@noble/hashes/utils.js';
import { sha256 } from '../../crypto/sha256';
import type { AddressScript } from './address_script';
import { extendGaps } from './extend_gaps';
import type { ScriptSource } from './script_source';
import type { UtxoNetwork } from './utxo_network';
import type { UtxoServer } from './utxo_server';
import { UtxoServerException } from './utxo_server_errors';
import type { HistoryEntry, UtxoState } from './utxo_state';

export interface HistoryScan {
  readonly network: UtxoNetwork;
  readonly server: UtxoServer;
  readonly state: UtxoState;
  readonly scripts: ScriptSource;
  /** Reads all histories anew. Default: those that changed. */
  readonly isForced?: boolean;
  /** Throws unless the server is believed that an address never had a payment which lies deep in the chain. */
  readonly onLoss?: (address: string) => void;
}

/** Hardly ever is a block undone that has so many above it. */
const finalDepth = 3;

/** Brings the histories up to date, also of the addresses that only follow from them. */
export async function scanHistories(scan: HistoryScan): Promise<void> {
  const { scripts, state } = scan;
  for (let next = state.allScripts; next.length > 0; next = await extendGaps(state, scripts)) {
    await readHistories(scan, next);
  }
}

async function readHistories(
  { isForced = false, network, onLoss, server, state }: HistoryScan,
  scripts: readonly AddressScript[],
): Promise<void> {
  const { histories, statuses, transactions } = state;
  const fresh = await server.statuses(scripts.map(({ scriptHash }) => scriptHash));
  // "No history" is another status than none at all, which nobody has asked for yet.
  const stale = scripts.filter(
    ({ scriptHash }) => isForced || statuses.get(scriptHash) !== fresh.get(scriptHash),
  );
  const used = stale.filter(({ scriptHash }) => fresh.get(scriptHash) !== null);
  const read = await server.histories(used.map(({ scriptHash }) => scriptHash));
  const txids = new Set([...read.values()].flat().map(({ txid }) => txid));
  for (const [txid, raw] of await server.transactions([...txids].filter((txid) => !transactions.has(txid)))) {
    transactions.set(txid, raw);
  }
  const madeUp = used.find(({ script, scriptHash }) => {
    const history = read.get(scriptHash) ?? [];
    return !history.some(({ txid }) => transactions.get(txid)?.includes(script));
  });
  if (madeUp) {
    // A server doesn't know an address before it is paid. One that makes up payments would have us look without end.
    throw new UtxoServerException(
      network.coin,
      `the history sent for ${madeUp.address} is of another address`,
    );
  }
  const lost = stale.find(({ scriptHash }) => {
    const told = new Set(read.get(scriptHash)?.map(({ txid }) => txid));
    const isFinal = ({ height }: HistoryEntry) => height > 0 && height + finalDepth <= state.tipHeight;
    return histories.get(scriptHash)?.some((entry) => isFinal(entry) && !told.has(entry.txid));
  });
  if (lost) {
    onLoss?.(lost.address);
  }
  for (const { scriptHash } of stale) {
    const history = read.get(scriptHash);
    if (history) {
      histories.set(scriptHash, history);
      state.hasNews = true;
    } else if (histories.delete(scriptHash)) {
      state.hasNews = true;
    }
    statuses.set(scriptHash, history ? statusOf(history) : null);
  }
}

/**
 * What servers say of an address with this history. It can have grown since they said so: when the network then forgets a
 * payment, they say the same as before, and it would wait for a block for ever.
 */
function statusOf(history: readonly HistoryEntry[]): string {
  const text = history.map(({ height, txid }) => `${txid}:${height}:`).join('');
  return bytesToHex(sha256(new TextEncoder().encode(text)));
}
