import { type AddressScript, keyChains } from './address_script';
import type { ScriptSource } from './script_source';
import type { UtxoState } from './utxo_state';

/** So many addresses without history are watched behind the last one that has some. */
const gap = 20;

/** Derives what is missing of both chains and gives it. */
export async function extendGaps(state: UtxoState, source: ScriptSource): Promise<readonly AddressScript[]> {
  const added = await Promise.all(
    keyChains.map(async (chain) => {
      const known = state.scripts[chain];
      const start = known.length;
      const needed = state.lastUsedIndex(chain) + 1 + gap;
      const scripts = needed > start ? await source.take(chain, start, needed - start) : [];
      known.push(...scripts);
      return scripts;
    }),
  );
  return added.flat();
}
