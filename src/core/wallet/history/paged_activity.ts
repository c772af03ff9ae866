import { Turns } from '#/toolkit/turns';
import { WalletException } from '../../error/exceptions';
import { AppLogger } from '../../utils/logger';
import type { HistoryFeed } from './history_feed';
import { HistoryUnavailableException } from './history_unavailable_exception';

const pageSize = 10;
const mostOlderPages = 6;

type Feed = Pick<HistoryFeed<{ timestampMs: number }>, 'isExhausted' | 'oldestMs' | 'readOlder'>;

/** What can be shown so far. */
interface History<Row> {
  /** The newest first. Those that older pages can still change or mix with others are not among them. */
  readonly rows: readonly Row[];
}

interface ActivityPage<Row, Known extends History<Row>> {
  readonly history: Known;
  readonly rows: readonly Row[];
  readonly hasOlder: boolean;
  readonly isOutdated: boolean;
}

/**
 * A wallet's activity from several lists of an indexer, of which each has its own pages. What has been read of them is
 * put together, and then cut into the pages of the wallet.
 */
export abstract class PagedActivity<Row, Known extends History<Row>> {
  /** The chain, as messages name it. */
  protected abstract readonly label: 'Ethereum' | 'TRON';
  /** Those that have to reach as far back as a row does. */
  protected abstract readonly feeds: readonly Feed[];
  /** By offset: the row that the page begins with. A page that came out short doesn't leave a gap after it. */
  readonly #starts = new Map<number, number>();
  /** One request at a time, because each reads on where the last one has stopped. */
  readonly #turns = new Turns();

  /** Whether the newest page of each list was read that the activity can't do without. */
  protected abstract get isPrimed(): boolean;
  protected abstract get isStale(): boolean;
  /** Reads the newest pages. Throws a `HistoryUnavailableException` when no indexer gives an answer, as the feeds do. */
  protected abstract readHeads(address: string): Promise<void>;
  protected abstract historyOf(address: string): Known;

  protected readPage(address: string, offset: number): Promise<ActivityPage<Row, Known>> {
    return this.#turns.take(() => this.#read(address, offset));
  }

  async #read(address: string, offset: number): Promise<ActivityPage<Row, Known>> {
    const start = offset === 0 ? 0 : (this.#starts.get(offset) ?? offset);
    let history: Known | null = null;
    try {
      if (!this.isPrimed || (offset === 0 && this.isStale)) {
        await this.readHeads(address);
      }
      history = await this.#readUpTo(address, start + pageSize);
    } catch (error) {
      if (!(error instanceof HistoryUnavailableException)) {
        throw error;
      }
      AppLogger.w(`${this.label} history unavailable (non-fatal): ${error}`);
      if (offset > 0 || !this.isPrimed) {
        throw new WalletException(`${this.label} history is unavailable right now`);
      }
    }
    const isOutdated = history === null;
    history ??= this.historyOf(address);
    const rows = history.rows.slice(start, start + pageSize);
    const end = start + rows.length;
    this.#starts.set(offset + pageSize, end);
    const hasOlder = history.rows.length > end || this.feeds.some(({ isExhausted }) => !isExhausted);
    return { history, rows, hasOlder, isOutdated };
  }

  /** Reads on until there are so many rows, in the feed that reaches less far back than the others. */
  async #readUpTo(address: string, needed: number): Promise<Known> {
    for (let pages = 0; ; pages += 1) {
      const history = this.historyOf(address);
      const { length } = history.rows;
      const [next] = this.feeds
        .filter(({ isExhausted }) => !isExhausted)
        .sort((a, b) => Number(reachOf(a) < reachOf(b)) - Number(reachOf(a) > reachOf(b)));
      if (length >= needed || !next) {
        return history;
      }
      if (pages === mostOlderPages) {
        AppLogger.w(
          `${this.label} history: stopped after ${mostOlderPages} indexer pages with ${length}/${needed} rows`,
        );
        return history;
      }
      await next.readOlder(address);
    }
  }
}

function reachOf({ oldestMs }: Feed): number {
  return oldestMs ?? Number.POSITIVE_INFINITY;
}
