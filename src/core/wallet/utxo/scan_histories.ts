import type { AddressScript } from './address_script';
import { extendGaps } from './extend_gaps';
import type { ScriptSource } from './script_source';
import type { UtxoServer } from './utxo_server';
import type { UtxoState } from './utxo_state';

interface HistoryScan {
  readonly server: UtxoServer;
  readonly state: UtxoState;
  readonly source: ScriptSource;
  /** Reads all histories anew. Default: those that changed. */
  readonly isForced?: boolean;
}

/** Brings the histories up to date, also of the addresses that only follow from them. */
export async function scanHistories({ isForced = false, server, source, state }: HistoryScan): Promise<void> {
  for (let next = state.allScripts; next.length > 0; next = await extendGaps(state, source)) {
    await readHistories(server, state, next, isForced);
  }
}

async function readHistories(
  server: UtxoServer,
  state: UtxoState,
  scripts: readonly AddressScript[],
  isForced: boolean,
): Promise<void> {
  const { histories, statuses } = state;
  const fresh = await server.statuses(scripts.map(({ scriptHash }) => scriptHash));
  // "No history" is another status than none at all, which nobody has asked for yet.
  const stale = [...fresh].filter(([hash, status]) => isForced || statuses.get(hash) !== status);
  const read = await server.histories(stale.flatMap(([hash, status]) => (status === null ? [] : [hash])));
  for (const [hash, status] of stale) {
    const history = read.get(hash);
    if (history) {
      histories.set(hash, history);
      state.hasNews = true;
    } else if (histories.delete(hash)) {
      state.hasNews = true;
    }
    statuses.set(hash, status);
  }
}
