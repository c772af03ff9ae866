import type { DeviceClock } from '#/platform/clock/device_clock';
import type { Asset } from '../../../assets/asset';
import { nativeAsset } from '../../../assets/native_asset';
import { CoinType } from '../../../coins/coin_type';
import { HistoryFeed } from '../../history/history_feed';
import { PagedActivity } from '../../history/paged_activity';
import { withLocalRows } from '../../history/with_local_rows';
import type { TransfersPage } from '../../wallet_capabilities';
import { WalletTransfer } from '../../wallet_transfer';
import type { TronSends } from '../tron_sends';
import {
  type TronActivityRow,
  type TronActivityView,
  type TronHistoryRows,
  tronHistoryRows,
} from './tron_activity_rows';
import type { TronHistorySource, TronTokenTransferRecord, TronTxRecord } from './tron_history_records';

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
export class TronActivity extends PagedActivity<TronActivityRow, TronHistoryRows> {
  protected readonly label = 'TRON';
  protected readonly feeds: readonly [HistoryFeed<TronTxRecord>, HistoryFeed<TronTokenTransferRecord>];
  readonly #parts: TronActivityParts;
  #headsReadAt: number | null = null;

  constructor(parts: TronActivityParts) {
    super();
    this.#parts = parts;
    const { historySource } = parts;
    this.feeds = [
      new HistoryFeed<TronTxRecord>({
        keyOf: ({ txId }) => txId,
        compare: compareTxs,
        read: (address, cursor) => historySource.transactions(address, cursor),
      }),
      new HistoryFeed<TronTokenTransferRecord>({
        keyOf: tokenKey,
        compare: compareTokenTransfers,
        read: (address, cursor) => historySource.tokenTransfers(address, cursor),
      }),
    ];
  }

  async page(address: string, offset: number): Promise<TransfersPage> {
    const { history, rows, ...page } = await this.readPage(address, offset);
    for (const token of history.found) {
      this.#parts.onTokenFound(token);
    }
    const transfers = rows.map(transferFrom);
    return { ...page, transfers: offset === 0 ? this.#withPayments(transfers) : transfers };
  }

  protected get isPrimed(): boolean {
    return this.feeds.every(({ isPrimed }) => isPrimed);
  }

  protected get isStale(): boolean {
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

  /** Both or none, because a row is made of both. */
  protected async readHeads(address: string): Promise<void> {
    const startedAt = this.#parts.clock.elapsed();
    const [txs, tokens] = this.feeds;
    const [newestTxs, newestTokens] = await Promise.all([txs.newest(address), tokens.newest(address)]);
    txs.applyHead(newestTxs);
    tokens.applyHead(newestTokens);
    this.#headsReadAt = startedAt;
  }

  protected historyOf(address: string): TronHistoryRows {
    const [txs, tokens] = this.feeds;
    return tronHistoryRows({ txs, tokens }, this.#parts.view(address));
  }

  /** A token's payment is listed when its own feed has it: the other one knows only its fee. */
  #withPayments(transfers: readonly WalletTransfer[]): readonly WalletTransfer[] {
    const { payments } = this.#parts;
    const [txs, tokens] = this.feeds;
    const listed = payments.all.filter(({ fate, row, txId }) => {
      const feed = row?.assetId === trx.id || fate === 'failed' ? txs : tokens;
      return feed.records.some((record) => record.txId === txId);
    });
    payments.onListed(new Set(listed.map(({ txId }) => txId)));
    const { rows } = payments;
    const txIds = new Set(rows.map(({ txId }) => txId));
    return withLocalRows(
      rows,
      transfers.filter(({ txId }) => !txIds.has(txId)),
    );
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
