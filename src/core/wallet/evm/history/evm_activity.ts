import type { DeviceClock } from '#/platform/clock/device_clock';
import type { Asset } from '../../../assets/asset';
import { AppLogger } from '../../../utils/logger';
import { HistoryFeed } from '../../history/history_feed';
import { PagedActivity } from '../../history/paged_activity';
import { withLocalRows } from '../../history/with_local_rows';
import type { TransfersPage } from '../../wallet_capabilities';
import type { WalletTransfer } from '../../wallet_transfer';
import type { EvmSends } from '../evm_sends';
import { EthHistoryUnavailableException } from './eth_history_unavailable_exception';
import { ethRecordPages, type ListedEthRecord, type ReadEthPage } from './eth_record_pages';
import type { EthTokenTxRecord, EthTxRecord } from './eth_records';
import type { EtherscanHistorySource } from './etherscan_history_source';
import { type EvmActivityView, evmActivityRows } from './evm_activity_rows';

const freshMs = 3_000;

interface EvmActivityParts {
  readonly clock: DeviceClock;
  readonly historySource: EtherscanHistorySource;
  readonly payments: Pick<EvmSends['payments'], 'onListed' | 'rows'>;
  readonly view: (address: string) => EvmActivityView;
}

interface EvmHistory {
  readonly rows: readonly WalletTransfer[];
  /** Of all transactions that were read, also of those without a row, such as one of dust. */
  readonly hashes: ReadonlySet<string>;
  /** Tokens that only the history knows. */
  readonly found: readonly Asset[];
}

/** The wallet's activity. Several features ask for the first page at once, and share its reading. */
export class EvmActivity extends PagedActivity<WalletTransfer, EvmHistory> {
  protected readonly label = 'Ethereum';
  readonly #parts: EvmActivityParts;
  readonly #native: HistoryFeed<ListedEthRecord<EthTxRecord>>;
  readonly #tokens: HistoryFeed<ListedEthRecord<EthTokenTxRecord>>;
  readonly #internal: HistoryFeed<ListedEthRecord<EthTxRecord>>;
  /** The activity does without payments by contracts while nobody tells them. */
  #isInternalMissing = false;
  /** The indexer has told them before. */
  #hasToldInternal = false;
  /** The last reading had no answer for one of the lists that were there before. */
  #isMissingNews = false;
  #headsReadAt = Number.NEGATIVE_INFINITY;

  constructor(parts: EvmActivityParts) {
    super();
    this.#parts = parts;
    const { historySource: source } = parts;
    this.#native = feedOf(ethRecordPages((address, page) => source.nativeTxs(address, page)));
    this.#tokens = feedOf(ethRecordPages((address, page) => source.tokenTxs(address, page)));
    const internalPages = ethRecordPages((address, page) => source.internalTxs(address, page));
    this.#internal = feedOf(async (address, cursor) => {
      const page = await internalPages(address, cursor).catch(logged);
      this.#isInternalMissing = page === null;
      this.#hasToldInternal ||= page !== null;
      return page ?? { records: [], fingerprint: cursor };
    });
  }

  async page(address: string, offset: number): Promise<TransfersPage> {
    const { history, rows, ...page } = await this.readPage(address, offset);
    const { payments, view } = this.#parts;
    const { onTokenFound } = view(address);
    history.found.forEach(onTokenFound);
    payments.onListed(history.hashes);
    return {
      ...page,
      isOutdated: page.isOutdated || this.#isMissingNews,
      transfers: offset === 0 ? withLocalRows(payments.rows, rows) : rows,
    };
  }

  protected get feeds() {
    const needed = [this.#native, this.#tokens];
    return this.#isInternalMissing ? needed : [...needed, this.#internal];
  }

  protected get isPrimed(): boolean {
    return this.#native.isPrimed && this.#tokens.isPrimed;
  }

  protected get isStale(): boolean {
    return this.#parts.clock.elapsed() - this.#headsReadAt >= freshMs;
  }

  /** A list that gives no answer is shown as it last was. */
  protected async readHeads(address: string): Promise<void> {
    const [hasNative, hasTokens] = await Promise.all([
      readHead(this.#native, address),
      readHead(this.#tokens, address),
      readHead(this.#internal, address),
    ]);
    if (!this.isPrimed) {
      throw new EthHistoryUnavailableException('a list has never been read');
    }
    this.#isMissingNews = !(hasNative && hasTokens) || (this.#isInternalMissing && this.#hasToldInternal);
    this.#headsReadAt = this.#parts.clock.elapsed();
  }

  /** What belongs to a transaction stands in several lists, so a row waits until all of them reach as far back. */
  protected historyOf(address: string): EvmHistory {
    const view = this.#parts.view(address);
    const found = new Map<string, Asset>();
    const onTokenFound = (token: Asset) => void found.set(token.id, token);
    const lists = {
      native: agedRecords(this.#native, view),
      tokens: agedRecords(this.#tokens, view),
      internal: agedRecords(this.#internal, view),
    };
    const readTo = Math.max(
      ...this.feeds.map(({ isExhausted, oldestMs }) =>
        isExhausted ? Number.NEGATIVE_INFINITY : (oldestMs ?? Number.POSITIVE_INFINITY),
      ),
    );
    // Of the very last moment, others may still be missing.
    const isReady = ({ timestamp }: { readonly timestamp: Date }) => timestamp.getTime() > readTo;
    const listed = [...lists.native, ...lists.tokens].filter(isReady);
    return {
      rows: evmActivityRows(lists, { ...view, onTokenFound }).filter(isReady),
      hashes: new Set(listed.map(({ hash }) => hash.toLowerCase())),
      found: [...found.values()],
    };
  }
}

function feedOf<Record extends EthTxRecord | EthTokenTxRecord>(
  read: ReadEthPage<Record>,
): HistoryFeed<ListedEthRecord<Record>> {
  return new HistoryFeed<ListedEthRecord<Record>>({
    keyOf: ({ key }) => key,
    compare: (a, b) => b.timestampMs - a.timestampMs,
    read,
  });
}

/** The chain has grown since they were read. */
function agedRecords<Record extends EthTxRecord | EthTokenTxRecord>(
  { records }: { readonly records: readonly Record[] },
  { tip }: EvmActivityView,
): readonly Record[] {
  return records.map((record) => {
    const { blockNumber, confirmations } = record;
    return blockNumber !== null && confirmations > 0
      ? { ...record, confirmations: Math.max(confirmations, tip - blockNumber + 1) }
      : record;
  });
}

/** Whether there was an answer. */
async function readHead<Record extends EthTxRecord | EthTokenTxRecord>(
  feed: HistoryFeed<ListedEthRecord<Record>>,
  address: string,
): Promise<boolean> {
  const page = await feed.newest(address).catch(logged);
  if (page) {
    feed.applyHead(page);
  }
  return page !== null;
}

function logged(error: unknown): null {
  AppLogger.w(`Ethereum history: a list is shown as it last was: ${error}`);
  return null;
}
