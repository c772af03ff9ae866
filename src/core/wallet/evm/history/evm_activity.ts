import type { DeviceClock } from '#/platform/clock/device_clock';
import { WalletException } from '../../../error/exceptions';
import { AppLogger } from '../../../utils/logger';
import type { TransfersPage } from '../../wallet_capabilities';
import type { EvmSends } from '../evm_sends';
import type { EthRecordPage, EthTokenTxRecord, EthTxRecord } from './eth_records';
import type { EtherscanHistorySource } from './etherscan_history_source';
import { type EvmActivityView, evmActivityRows } from './evm_activity_rows';
import { ethHistoryPageSize } from './parse_eth_records';

const freshMs = 3_000;

interface EvmActivityParts {
  readonly clock: DeviceClock;
  readonly historySource: EtherscanHistorySource;
  readonly payments: Pick<EvmSends['payments'], 'onListed' | 'rows'>;
  readonly view: (address: string) => EvmActivityView;
}

/** The last good answer of each list for one page. */
interface Legs {
  native: EthRecordPage<EthTxRecord> | null;
  tokens: EthRecordPage<EthTokenTxRecord> | null;
  internal: EthRecordPage<EthTxRecord> | null;
}

interface ReadPage extends TransfersPage {
  readonly readAt: number;
  /** Of all transactions on it, also of those without a row, such as one that failed on the chain. */
  readonly hashes: ReadonlySet<string>;
}

/** The wallet's activity, page by page. Several features ask for the first one at once, and share its reading. */
export class EvmActivity {
  readonly #parts: EvmActivityParts;
  // By offset.
  readonly #reading = new Map<number, Promise<ReadPage>>();
  readonly #pages = new Map<number, ReadPage>();
  readonly #legs = new Map<number, Legs>();

  constructor(parts: EvmActivityParts) {
    this.#parts = parts;
  }

  async page(address: string, offset: number): Promise<TransfersPage> {
    const { hasOlder, hashes, transfers } = await this.#fresh(address, offset);
    const { payments } = this.#parts;
    payments.onListed(hashes);
    return { transfers: offset === 0 ? [...payments.rows, ...transfers] : transfers, hasOlder };
  }

  /** The wallet is closed. */
  forget(): void {
    this.#pages.clear();
    this.#legs.clear();
  }

  async #fresh(address: string, offset: number): Promise<ReadPage> {
    const known = this.#pages.get(offset);
    if (known && this.#parts.clock.elapsed() - known.readAt < freshMs) {
      return known;
    }
    const running = this.#reading.get(offset);
    if (running) {
      return running;
    }
    const reading = this.#read(address, offset);
    this.#reading.set(offset, reading);
    try {
      const page = await reading;
      this.#pages.set(offset, page);
      return page;
    } finally {
      this.#reading.delete(offset);
    }
  }

  async #read(address: string, offset: number): Promise<ReadPage> {
    const { clock, historySource, view } = this.#parts;
    const number = Math.trunc(offset / ethHistoryPageSize) + 1;
    const [native, tokens, internal] = await Promise.all([
      orNull('native history', historySource.nativeTxs(address, number)),
      orNull('token history', historySource.tokenTxs(address, number)),
      orNull('internal-transfer history', historySource.internalTxs(address, number)),
    ]);
    const legs = this.#legs.get(offset) ?? { native: null, tokens: null, internal: null };
    this.#legs.set(offset, legs);
    legs.native = native ?? legs.native;
    legs.tokens = tokens ?? legs.tokens;
    legs.internal = internal ?? legs.internal;
    if (!legs.native || !legs.tokens) {
      throw new WalletException('Ethereum history is unavailable right now');
    }
    if (!native || !tokens || !internal) {
      AppLogger.w(`Ethereum history: serving the last answer for the queries that failed (offset=${offset})`);
    }
    const lists = {
      native: legs.native.records,
      tokens: legs.tokens.records,
      internal: legs.internal?.records ?? [],
    };
    return {
      transfers: evmActivityRows(lists, view(address)),
      hasOlder: [legs.native, legs.tokens, legs.internal].some((leg) => leg?.isFull),
      hashes: new Set([...lists.native, ...lists.tokens].map(({ hash }) => hash.toLowerCase())),
      readAt: clock.elapsed(),
    };
  }
}

async function orNull<T>(name: string, reading: Promise<T>): Promise<T | null> {
  try {
    return await reading;
  } catch (error) {
    AppLogger.w(`Ethereum ${name} unavailable (non-fatal): ${error}`);
    return null;
  }
}
