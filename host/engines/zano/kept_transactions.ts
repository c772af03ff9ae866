import { zanoAssetId } from '#/core/assets/zano_asset_id';
import type { OwnedCoin } from './coins_of';
import type { Ledger } from './ledger';
import type { SignedTransaction } from './signed_transaction';
import type { Transaction } from './transaction';

interface KeptTransaction {
  readonly request: SignedTransaction['request'];
  /** Milliseconds since 1970. */
  readonly time: number;
  /** It was sent, or may have been. */
  readonly hasLeft: boolean;
}

/** The signed transactions of the open wallet. The coins of each are kept back for it. */
export class KeptTransactions {
  readonly #ledger: Ledger;
  readonly #kept = new Map<string, KeptTransaction>();
  #givenUp: readonly SignedTransaction[] = [];

  constructor(ledger: Ledger) {
    this.#ledger = ledger;
  }

  /** Ids. */
  get coins(): ReadonlySet<string> {
    return new Set([...this.#kept.values()].flatMap(({ request }) => request.inputs));
  }

  add({ request }: SignedTransaction, hasLeft: boolean): void {
    const { time = Date.now() } = this.#kept.get(request.id) ?? {};
    this.#kept.set(request.id, { request, time, hasLeft });
  }

  /** One of each transaction that was given up and can still arrive. Each has paid its fee in ZANO, as the next one does. */
  coinsToExclude(free: readonly OwnedCoin[]): ReadonlySet<string> {
    const coins = new Map(free.map((coin) => [coin.id, coin]));
    const canArrive = this.#givenUp.filter(({ request }) => request.inputs.every((id) => coins.has(id)));
    return new Set(
      canArrive.flatMap(
        ({ request }) => request.inputs.find((id) => coins.get(id)?.assetId === zanoAssetId) ?? [],
      ),
    );
  }

  /** Frees the coins of all others. */
  keepOnly(transactions: readonly SignedTransaction[], givenUp: readonly SignedTransaction[]): void {
    this.#givenUp = givenUp;
    this.#kept.clear();
    for (const transaction of transactions) {
      this.add(transaction, true);
    }
  }

  /** What has left and is not in this view, as if it waited for the block of this height. */
  waitingBeside(view: readonly Transaction[], height: number): readonly Transaction[] {
    const seen = new Set(view.map(({ id }) => id));
    return [...this.#kept.values()]
      .filter(({ hasLeft, request }) => hasLeft && !seen.has(request.id))
      .flatMap(({ request, time }) => {
        const transaction =
          this.#ledger.transactions.get(request.id) ?? this.#ledger.preview(request, time, height);
        return transaction ? { ...transaction, height } : [];
      });
  }

  /** Whether the ledger has spent a coin of it otherwise. Of others nobody knows. */
  isVoid(id: string, height: number): boolean {
    const kept = this.#kept.get(id);
    return (
      kept !== undefined &&
      !this.#ledger.transactions.has(id) &&
      this.#ledger.preview(kept.request, kept.time, height) === null
    );
  }
}
