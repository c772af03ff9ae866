import type { DeviceClock } from '#/platform/clock/device_clock';
import { Turns } from '#/toolkit/turns';
import { WalletClosedException, WalletException } from '../../../error/exceptions';
import { AppLogger } from '../../../utils/logger';
import { withLocalRows } from '../../history/with_local_rows';
import type { PageRequest, TransfersPage } from '../../wallet_capabilities';
import type { WalletTransfer } from '../../wallet_transfer';
import type { SolanaPayments } from '../sends/solana_payments';
import type { SolanaAccess } from '../solana_access';
import type { SolanaState } from '../state/solana_state';
import { keptHistoryRows } from '../state/solana_state_json';
import type { SolanaTxRow } from '../state/solana_tx_row';
import type { UnlistedTokenNames } from '../tokens/unlisted_token_names';
import { SolanaHistory } from './solana_history';
import { type SolanaActivityView, solanaTransfersOf } from './solana_transfers_of';

/** Indexers are this late with what changed a balance. */
const indexingMs = 30_000;
const freshMs = 120_000;
/** For one page of the activity: wallets can have any number of transactions that nobody wants to see. */
const mostPagesRead = 6;

interface SolanaActivityParts {
  readonly access: SolanaAccess;
  readonly clock: DeviceClock;
  readonly payments: SolanaPayments;
  readonly names: UnlistedTokenNames;
  readonly hidesDust: () => boolean;
  readonly hidesUnknownTokens: () => boolean;
}

/** The wallet's activity, page by page. */
export class SolanaActivity {
  readonly #parts: SolanaActivityParts;
  readonly #history: SolanaHistory;
  readonly #turns = new Turns();
  /** When the newest transactions were read. Null: they are out of date. */
  #headReadAt: number | null = null;
  #balanceChangedAt = Number.NEGATIVE_INFINITY;
  /** By offset: where pages begin that follow on one which came out short. */
  readonly #starts = new Map<number, number>();

  constructor(parts: SolanaActivityParts) {
    this.#parts = parts;
    this.#history = new SolanaHistory(parts.access);
  }

  open({ history }: SolanaState): void {
    this.#history.open(history);
  }

  /** The next look at the first page reads the chain. */
  expire(): void {
    this.#headReadAt = null;
  }

  noteBalanceChange(): void {
    this.#balanceChangedAt = this.#parts.clock.elapsed();
  }

  page(request: PageRequest): Promise<TransfersPage> {
    this.#parts.access.state();
    return this.#turns.take(() => this.#page(request));
  }

  async #page({ limit, offset }: PageRequest): Promise<TransfersPage> {
    const start = this.#starts.get(offset) ?? offset;
    const failure = await this.#readUpTo(start + limit, offset === 0).catch((error) => ({ error }));
    this.#requireOpen();
    const transfers = this.#transfers(start + limit + 1);
    const page = transfers.slice(start, start + limit);
    const { payments } = this.#parts;
    if (failure) {
      AppLogger.w(`Solana history unavailable (non-fatal): ${failure.error}`);
      const hasRows = page.length > 0 || (offset === 0 && payments.rows.length > 0);
      if (!hasRows) {
        throw new WalletException('Solana history is unavailable right now');
      }
    }
    payments.onListed(new Set(this.#history.rows.map(({ sig }) => sig)));
    const end = start + page.length;
    this.#starts.set(offset + limit, end);
    return {
      transfers: offset === 0 ? withLocalRows(payments.rows, page) : page,
      hasOlder: end < transfers.length || this.#history.hasOlder,
      isOutdated: failure !== undefined,
    };
  }

  async #readUpTo(count: number, isFirstPage: boolean): Promise<void> {
    if (!this.#history.isHeadLoaded || (isFirstPage && this.#isHeadStale)) {
      await this.#readHead();
    }
    for (let read = 0; this.#history.hasOlder && this.#transfers(count).length < count; read += 1) {
      if (read === mostPagesRead) {
        AppLogger.w(
          `Solana history: stopped after ${read} pages with ${this.#transfers(count).length}/${count} rows`,
        );
        break;
      }
      await this.#history.readOlder();
      this.#requireOpen();
    }
    if (!this.#parts.hidesUnknownTokens()) {
      await this.#parts.names.learn(this.#history.rows);
    }
  }

  async #readHead(): Promise<void> {
    const { access, clock } = this.#parts;
    const now = clock.elapsed();
    await this.#history.readNewest();
    this.#requireOpen();
    this.#headReadAt = now;
    const state = access.state();
    const { rows } = this.#history;
    if (!isSameHead(state.history, rows)) {
      state.history = rows.slice(0, keptHistoryRows);
      await access.save();
    }
  }

  get #isHeadStale(): boolean {
    const { clock, payments } = this.#parts;
    const readAt = this.#headReadAt;
    const now = clock.elapsed();
    return (
      readAt === null ||
      payments.rows.length > 0 ||
      this.#balanceChangedAt >= readAt ||
      now - this.#balanceChangedAt < indexingMs ||
      now - readAt >= freshMs
    );
  }

  #requireOpen(): void {
    if (this.#parts.access.isClosed) {
      throw new WalletClosedException('Solana wallet closed');
    }
  }

  /** The newest, up to so many or a few more. */
  #transfers(count: number): readonly WalletTransfer[] {
    const { access, clock, hidesDust, hidesUnknownTokens } = this.#parts;
    const view: SolanaActivityView = {
      tokens: access.tokens(),
      hidesDust: hidesDust(),
      hidesUnknownTokens: hidesUnknownTokens(),
      now: clock.now(),
    };
    const transfers: WalletTransfer[] = [];
    for (const row of this.#history.rows) {
      if (transfers.length >= count) {
        break;
      }
      transfers.push(...solanaTransfersOf(row, view));
    }
    return transfers;
  }
}

/** Whether the saved rows need no new writing. */
function isSameHead(saved: readonly SolanaTxRow[], rows: readonly SolanaTxRow[]): boolean {
  const head = rows.slice(0, keptHistoryRows);
  return (
    saved.length === head.length &&
    head.every(({ failed, sig }, place) => saved[place]?.sig === sig && saved[place]?.failed === failed)
  );
}
