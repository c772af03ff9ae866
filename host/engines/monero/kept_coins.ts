import type { MoneroOutputWallet, MoneroWalletFull } from 'monero-ts';
import { highestFee } from './build_payment';
import type { KnownTransfer } from './known_wallet';
import type { SignedTransaction } from './signed_transaction';

/**
 * The coins of payments under way that the library doesn't know of: it learns of them from its daemon alone, which may
 * have forgotten them, and would spend their coins again.
 */
export class KeptCoins {
  readonly #wallet: MoneroWalletFull;
  #transactions: readonly SignedTransaction[] = [];
  #givenUp: readonly SignedTransaction[] = [];
  /** The wallet's file may have some of an earlier time. */
  #hasFrozen = false;
  #displaced: ReadonlySet<string> = new Set();
  /** When it last looked. */
  #mined: ReadonlySet<string> = new Set();
  /** What comes back from these payments. The library leaves out all of a coin that is kept. */
  change = 0n;

  constructor(wallet: MoneroWalletFull) {
    this.#wallet = wallet;
  }

  /** Those that can't arrive any more, because a block has another transaction with a coin of theirs. */
  get displaced(): readonly string[] {
    return [...this.#displaced];
  }

  /** From now on those of these transactions are kept, and no others. Counts from the next `update` on. */
  replace(underWay: readonly SignedTransaction[], givenUp: readonly SignedTransaction[] = []): void {
    this.#transactions = underWay;
    this.#givenUp = givenUp;
    this.#hasFrozen = true;
  }

  /**
   * While `build` chooses the coins for this amount, it sees those of the payments that were given up and no more others
   * than it needs. It mostly takes a coin more than it needs, so that none of these payments can arrive beside the new one.
   */
  async excluding<T>(amount: bigint, build: () => Promise<T>): Promise<T> {
    const images = new Set(this.#givenUp.flatMap(({ coins }) => coins));
    if (images.size === 0 || amount === 0n) {
      return build(); // "All" takes theirs, too.
    }
    const free = { isSpent: false, isFrozen: false, txQuery: { isLocked: false } };
    const coins = await this.#wallet.getOutputs(free);
    const [wanted, others] = [true, false].map((isWanted) =>
      coins.filter((coin) => images.has(imageOf(coin)) === isWanted),
    ) as [MoneroOutputWallet[], MoneroOutputWallet[]];
    others.sort((a, b) => Number(b.getAmount() - a.getAmount()));
    const isEnough = (count: number) => sumOf([...wanted, ...others.slice(0, count)]) >= amount + highestFee;
    const enough = others.findIndex((_, count) => isEnough(count));
    const hidden = wanted.length === 0 || enough < 0 ? [] : others.slice(enough).map(imageOf);
    try {
      for (const image of hidden) {
        await this.#wallet.freezeOutput(image);
      }
      return await build();
    } finally {
      for (const image of hidden) {
        await this.#wallet.thawOutput(image);
      }
    }
  }

  /** After each change of the wallet. `transfers` are those that the library knows. */
  async update(transfers: readonly KnownTransfer[]): Promise<void> {
    const sent = transfers.filter(({ incoming }) => !incoming);
    const known = new Set(sent.map(({ hash }) => hash));
    const unknown = this.#transactions.filter(({ hash }) => !known.has(hash));
    this.change = 0n;
    if (unknown.length === 0 && !this.#hasFrozen) {
      this.#displaced = new Set();
      return;
    }
    const coins = new Map(
      (await this.#wallet.getOutputs(unknown.length > 0 ? {} : { isFrozen: true })).map((coin) => [
        imageOf(coin),
        coin,
      ]),
    );
    // The coin of one that waits comes back when that is forgotten.
    const waiting = sent.filter(({ height }) => height === null);
    const hasUndone = waiting.some(({ hash }) => this.#mined.has(hash));
    const isSure = (hash: string) => waiting.length === 0 || (this.#displaced.has(hash) && !hasUndone);
    const displaced = new Set<string>();
    const kept = new Set<MoneroOutputWallet>();
    for (const { coins: spent, cost, hash } of unknown) {
      const own = spent.flatMap((image) => coins.get(image) ?? []);
      if (own.some((coin) => coin.getIsSpent())) {
        if (isSure(hash)) {
          displaced.add(hash);
        }
      } else if (own.length === spent.length) {
        const others = own.filter((coin) => !kept.has(coin));
        // Of two that share a coin only one arrives.
        this.change += sumOf(others) - (others.length === own.length ? cost : 0n);
        for (const coin of own) {
          kept.add(coin);
        }
      }
    }
    this.#displaced = displaced;
    this.#mined = new Set(sent.filter(({ height }) => height !== null).map(({ hash }) => hash));
    await this.#freeze(coins, kept);
  }

  async #freeze(
    coins: ReadonlyMap<string, MoneroOutputWallet>,
    kept: ReadonlySet<MoneroOutputWallet>,
  ): Promise<void> {
    for (const [image, coin] of coins) {
      if (coin.getIsFrozen() !== kept.has(coin)) {
        await (kept.has(coin) ? this.#wallet.freezeOutput(image) : this.#wallet.thawOutput(image));
      }
    }
    this.#hasFrozen = kept.size > 0;
  }
}

const imageOf = (coin: MoneroOutputWallet) => coin.getKeyImage()?.getHex() ?? '';

const sumOf = (coins: readonly MoneroOutputWallet[]) =>
  coins.reduce((sum, coin) => sum + coin.getAmount(), 0n);
