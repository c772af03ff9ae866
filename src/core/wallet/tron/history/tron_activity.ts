import type { DeviceClock } from '#/platform/clock/device_clock';
import { Turns } from '#/toolkit/turns';
import type { Asset } from '../../../assets/asset';
import { nativeAsset } from '../../../assets/native_asset';
import { CoinType } from '../../../coins/coin_type';
import { WalletException } from '../../../error/exceptions';
import { AppLogger } from '../../../utils/logger';
import type { TransfersPage } from '../../wallet_capabilities';
import { WalletTransfer } from '../../wallet_transfer';
import type { TronSends } from '../tron_sends';
import {
  type TronActivityRow,
  type TronActivityView,
  type TronFeeds,
  type TronHistoryRows,
  tronHistoryRows,
} from './tron_activity_rows';
import { TronFeedBuffer } from './tron_feed_buffer';
import type { TronHistorySource, TronTokenTransferRecord, TronTxRecord } from './tron_history_records';
import { TronHistoryUnavailableException } from './tron_history_unavailable_exception';

const pageSize = 10;
const mostOlderPages = 6;
const freshMs = 120_000;
/** An indexer needs some time to list what has moved a balance. */
const recentMoveMs = 60_000;

const trx = nativeAsset(CoinType.tron);

interface TronActivityParts {
  readonly clock: DeviceClock;
  readonly historySource: TronHistorySource;
  readonly payments: Pick<TronSends['payments'], 'all' | 'onListed' | 'rows'>;
  /** When a balance last changed, by the clock that only grows. */
  readonly balancesMovedAt: () => number | null;
  readonly onTokenFound: (token: Asset) => void;
  readonly view: (address: string) => TronActivityView;
}

/** The wallet's activity, cut into pages from what the indexer has told so far. */
export class TronActivity {
  readonly #parts: TronActivityParts;
  readonly #feeds: TronFeeds = {
    txs: new TronFeedBuffer<TronTxRecord>({ keyOf: ({ txId }) => txId, compare: compareTxs }),
    tokens: new TronFeedBuffer<TronTokenTransferRecord>({ keyOf: tokenKey, compare: compareTokenTransfers }),
  };
  /** By offset: the row that the page begins with. A page that came out short doesn't leave a gap after it. */
  readonly #starts = new Map<number, number>();
  #headsReadAt: number | null = null;
  /** One request at a time, because each reads on where the last one has stopped. */
  readonly #turns = new Turns();

  constructor(parts: TronActivityParts) {
    this.#parts = parts;
  }

  page(address: string, offset: number): Promise<TransfersPage> {
    return this.#turns.take(() => this.#page(address, offset));
  }

  async #page(address: string, offset: number): Promise<TransfersPage> {
    const start = offset === 0 ? 0 : (this.#starts.get(offset) ?? offset);
    const { tokens, txs } = this.#feeds;
    let history: TronHistoryRows | null = null;
    try {
      if (!txs.isPrimed || !tokens.isPrimed || (offset === 0 && this.#isStale)) {
        await this.#readHeads(address);
      }
      history = await this.#readUpTo(address, start + pageSize);
    } catch (error) {
      if (!(error instanceof TronHistoryUnavailableException)) {
        throw error;
      }
      AppLogger.w(`TRON history unavailable (non-fatal): ${error}`);
      if (offset > 0 || !txs.isPrimed) {
        throw new WalletException('TRON history is unavailable right now');
      }
    }
    const { found, rows } = history ?? this.#rows(address);
    for (const token of found) {
      this.#parts.onTokenFound(token);
    }
    const page = rows.slice(start, start + pageSize);
    this.#starts.set(offset + pageSize, start + page.length);
    const transfers = page.map(transferFrom);
    return {
      transfers: offset === 0 ? this.#withPayments(transfers) : transfers,
      hasOlder: rows.length > start + page.length || !txs.isExhausted || !tokens.isExhausted,
    };
  }

  get #isStale(): boolean {
    const { balancesMovedAt, clock, payments } = this.#parts;
    const readAt = this.#headsReadAt;
    const movedAt = balancesMovedAt();
    const now = clock.elapsed();
    return (
      readAt === null ||
      payments.rows.length > 0 ||
      (movedAt !== null && (movedAt >= readAt || now - movedAt < recentMoveMs)) ||
      now - readAt >= freshMs
    );
  }

  async #readHeads(address: string): Promise<void> {
    const { clock, historySource } = this.#parts;
    const startedAt = clock.elapsed();
    const [txs, tokens] = await Promise.all([
      historySource.transactions(address),
      historySource.tokenTransfers(address),
    ]);
    this.#feeds.txs.applyHead(txs);
    this.#feeds.tokens.applyHead(tokens);
    this.#headsReadAt = startedAt;
  }

  /** Reads on until there are so many rows, in the feed that reaches less far back. */
  async #readUpTo(address: string, needed: number): Promise<TronHistoryRows> {
    const { historySource } = this.#parts;
    const { tokens, txs } = this.#feeds;
    let history = this.#rows(address);
    for (
      let pages = 0;
      history.rows.length < needed && !(txs.isExhausted && tokens.isExhausted);
      pages += 1
    ) {
      if (pages === mostOlderPages) {
        AppLogger.w(
          `TRON history: stopped after ${mostOlderPages} indexer pages with ${history.rows.length}/${needed} rows`,
        );
        break;
      }
      const txsAreNext =
        tokens.isExhausted ||
        txs.oldestMs === null ||
        (tokens.oldestMs !== null && txs.oldestMs >= tokens.oldestMs);
      if (txsAreNext && !txs.isExhausted) {
        txs.applyOlder(await historySource.transactions(address, txs.cursor));
      } else {
        tokens.applyOlder(await historySource.tokenTransfers(address, tokens.cursor));
      }
      history = this.#rows(address);
    }
    return history;
  }

  #rows(address: string): TronHistoryRows {
    return tronHistoryRows(this.#feeds, this.#parts.view(address));
  }

  /** A token's payment is listed when its own feed has it: the other one knows only its fee. */
  #withPayments(transfers: readonly WalletTransfer[]): readonly WalletTransfer[] {
    const { payments } = this.#parts;
    const { tokens, txs } = this.#feeds;
    const listed = payments.all.filter(({ fate, row, txId }) => {
      const feed = row?.assetId === trx.id || fate === 'failed' ? txs : tokens;
      return feed.records.some((record) => record.txId === txId);
    });
    payments.onListed(new Set(listed.map(({ txId }) => txId)));
    const { rows } = payments;
    const txIds = new Set(rows.map(({ txId }) => txId));
    return [...rows, ...transfers.filter(({ txId }) => !txIds.has(txId))];
  }
}

function transferFrom({ timestampMs, ...row }: TronActivityRow): WalletTransfer {
  return new WalletTransfer({ ...row, timestamp: new Date(timestampMs) });
}

function tokenKey({ contract, from, to, txId, type, value }: TronTokenTransferRecord): string {
  return [txId, contract, type, from, to, value].join(':');
}

function compareTxs(a: TronTxRecord, b: TronTxRecord): number {
  return b.blockNumber - a.blockNumber || b.timestampMs - a.timestampMs || (a.txId < b.txId ? -1 : 1);
}

function compareTokenTransfers(a: TronTokenTransferRecord, b: TronTokenTransferRecord): number {
  return b.timestampMs - a.timestampMs || (tokenKey(a) < tokenKey(b) ? -1 : 1);
}
