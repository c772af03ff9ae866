import { nativeAsset } from '../../assets/native_asset';
import { AppLogger } from '../../utils/logger';
import { isPaidBy, payeeIn } from '../payments/payment_under_way';
import { computeLedger } from './compute_ledger';
import { livePendingSends, type PendingCandidate } from './live_pending_sends';
import { outpoint, type ParsedTransaction, type TransactionOutput } from './parsed_transaction';
import type { UtxoLedger } from './utxo_ledger';
import type { UtxoNetwork } from './utxo_network';
import type { UtxoState } from './utxo_state';

/** A send that doesn't arrive any more. */
export interface GivenUpSend {
  /** The outputs that exclude it when one of them is spent: its own, and the change of what waits with one of those. */
  readonly coins: readonly string[];
  /** What its payee was to get. */
  readonly amount: bigint;
  /** The transaction by which one of them brought the payee the same after all: another device has raised the fee. */
  readonly replacedBy: string | null;
}

interface LedgerReading {
  readonly ledger: UtxoLedger;
  /** By id: the sends that may still arrive. */
  readonly pendingSends: ReadonlyMap<string, ParsedTransaction>;
  /** By id. */
  readonly givenUp: ReadonlyMap<string, GivenUpSend>;
}

/** Works out what follows from a wallet's state. It remembers the transactions that it has parsed. */
export class LedgerReader {
  readonly #network: Pick<UtxoNetwork, 'coin' | 'parseTransaction'>;
  /** By id. Null: it can't be read, which was logged. */
  #parsed = new Map<string, ParsedTransaction | null>();

  constructor(network: Pick<UtxoNetwork, 'coin' | 'parseTransaction'>) {
    this.#network = network;
  }

  /** `now` is in seconds. */
  read(state: UtxoState, now: number): LedgerReading {
    const { allScripts, blockTimes, heights, tipHeight, transactions } = state;
    this.#parsed = new Map(
      [...this.#parsed].filter(([txid]) => transactions.has(txid) || state.pendingSends.has(txid)),
    );
    const scripts = new Map(allScripts.map((script) => [script.script, script]));
    const listed = new Map<string, ParsedTransaction>();
    for (const txid of heights.keys()) {
      this.#addParsed(listed, txid, transactions.get(txid), (transaction) => transaction);
    }
    const candidates = new Map<string, PendingCandidate>();
    const givenUp = new Map<string, GivenUpSend>();
    for (const [txid, { fate, order, raw, sentAt }] of state.pendingSends) {
      if (fate === 'failed') {
        this.#addParsed(givenUp, txid, raw, (transaction) => givenUpSend(transaction, order, listed));
      } else {
        this.#addParsed(candidates, txid, raw, (transaction) => ({
          transaction,
          sentAt: Math.trunc(sentAt / 1_000),
        }));
      }
    }
    const pendingSends = livePendingSends({ listed, candidates, scripts });
    const waiting = new Map([
      ...[...listed].filter(([txid]) => (heights.get(txid) ?? 0) < 1),
      ...pendingSends,
    ]);
    for (const [txid, send] of givenUp) {
      givenUp.set(txid, { ...send, coins: withChange(send.coins, waiting) });
    }
    const sentAt = [...pendingSends.keys()].map(
      (txid) => [txid, candidates.get(txid)?.sentAt ?? now] as const,
    );
    const ledger = computeLedger({
      assetId: nativeAsset(this.#network.coin).id,
      transactions: new Map([...listed, ...pendingSends]),
      scripts,
      heights,
      blockTimes,
      firstSeen: new Map([...state.firstSeen, ...sentAt]),
      tipHeight,
      now: new Date(now * 1000),
    });
    return { ledger, pendingSends, givenUp };
  }

  #addParsed<T>(
    all: Map<string, T>,
    txid: string,
    raw: string | undefined,
    describe: (transaction: ParsedTransaction) => T,
  ): void {
    const transaction = raw === undefined ? null : this.#parse(txid, raw);
    if (transaction) {
      all.set(txid, describe(transaction));
    }
  }

  #parse(txid: string, raw: string): ParsedTransaction | null {
    const known = this.#parsed.get(txid);
    if (known !== undefined) {
      return known;
    }
    const { coin, parseTransaction } = this.#network;
    let transaction: ParsedTransaction | null = null;
    try {
      transaction = parseTransaction(raw);
    } catch (error) {
      AppLogger.e(`${coin.displayName} transaction ${txid} unreadable: ${error}`);
    }
    this.#parsed.set(txid, transaction);
    return transaction;
  }
}

function givenUpSend(
  { inputs: coins, outputs }: ParsedTransaction,
  order: string,
  listed: ReadonlyMap<string, ParsedTransaction>,
): GivenUpSend {
  const payee = payeeIn(order);
  const paidBy = (all: readonly TransactionOutput[]) =>
    all.filter(({ script }) => script === payee).reduce((sum, { value }) => sum + value, 0n);
  const [replacedBy = null] =
    [...listed].find(
      ([, other]) =>
        isPaidBy(order, paidBy(other.outputs)) && other.inputs.some((coin) => coins.includes(coin)),
    ) ?? [];
  return { coins, amount: paidBy(outputs), replacedBy };
}

/** What comes back from a payment that waits for a block is there only if no rival of that payment gets into one. */
function withChange(
  coins: readonly string[],
  waiting: ReadonlyMap<string, ParsedTransaction>,
): readonly string[] {
  const all = new Set(coins);
  for (let size = 0; size < all.size; ) {
    size = all.size;
    for (const [txid, { inputs, outputs }] of waiting) {
      if (inputs.some((coin) => all.has(coin))) {
        outputs.forEach((_, index) => void all.add(outpoint(txid, index)));
      }
    }
  }
  return [...all];
}
