import { outpoint, type ParsedTransaction } from './parsed_transaction';

export interface PendingCandidate {
  /** In seconds. */
  readonly sentAt: number;
  readonly transaction: ParsedTransaction;
}

interface PendingInput {
  /** Those that a server lists, by id. */
  readonly listed: ReadonlyMap<string, ParsedTransaction>;
  readonly candidates: ReadonlyMap<string, PendingCandidate>;
  /** The wallet's scripts, in hexadecimal. */
  readonly scripts: { has(script: string): boolean };
}

/**
 * The sends that may still arrive, each behind those whose change it spends. One ends when the server lists it, or when a
 * coin that it spends is gone.
 */
export function livePendingSends({
  candidates,
  listed,
  scripts,
}: PendingInput): Map<string, ParsedTransaction> {
  const unspent = new Set<string>();
  const addOutputs = (txid: string, { outputs }: ParsedTransaction) => {
    for (const [index, { script }] of outputs.entries()) {
      if (scripts.has(script)) {
        unspent.add(outpoint(txid, index));
      }
    }
  };
  for (const [txid, transaction] of listed) {
    addOutputs(txid, transaction);
  }
  for (const name of [...listed.values()].flatMap(({ inputs }) => inputs)) {
    unspent.delete(name);
  }

  const live = new Map<string, ParsedTransaction>();
  // Of two that spend the same coin, the one that was recorded first stays.
  const waiting = [...candidates]
    .filter(([txid]) => !listed.has(txid))
    .sort(([, one], [, other]) => one.sentAt - other.sentAt);
  for (let hasFound = true; hasFound; ) {
    hasFound = false;
    for (const [txid, { transaction }] of waiting) {
      const { inputs } = transaction;
      if (!live.has(txid) && inputs.length > 0 && inputs.every((name) => unspent.has(name))) {
        for (const name of inputs) {
          unspent.delete(name);
        }
        addOutputs(txid, transaction);
        live.set(txid, transaction);
        hasFound = true;
      }
    }
  }
  return live;
}
