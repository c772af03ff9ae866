import { AppLogger } from '../../../utils/logger';
import type { SolanaAccess } from '../solana_access';
import type { SolanaTxRow } from '../state/solana_tx_row';
import { heliusHistoryPage } from './helius_history_page';
import { rpcHistoryPage, type SolanaHistoryPage } from './rpc_history_page';

interface Cursor {
  readonly text: string;
  readonly isFromHelius: boolean;
}

/** The transactions of a wallet as far as they have been read: from the newest on, without a gap. */
export class SolanaHistory {
  readonly #access: SolanaAccess;
  #rows: readonly SolanaTxRow[] = [];
  /** Where older ones begin. Null: there are none, or nothing was read yet. */
  #cursor: Cursor | null = null;
  #isHeadLoaded = false;

  constructor(access: SolanaAccess) {
    this.#access = access;
  }

  get rows(): readonly SolanaTxRow[] {
    return this.#rows;
  }

  /** Since the wallet was opened; before that the rows are those of the last time. */
  get isHeadLoaded(): boolean {
    return this.#isHeadLoaded;
  }

  get hasOlder(): boolean {
    return !this.#isHeadLoaded || this.#cursor !== null;
  }

  /** Begins with what the wallet knew when it was closed. */
  open(rows: readonly SolanaTxRow[]): void {
    this.#rows = rows;
    this.#cursor = null;
    this.#isHeadLoaded = false;
  }

  async readNewest(): Promise<void> {
    const { cursor, rows } = await this.#read(null);
    if (this.#access.isClosed) {
      return;
    }
    const known = new Set(this.#rows.map(({ sig }) => sig));
    if (this.#isHeadLoaded && rows.some(({ sig }) => known.has(sig))) {
      const read = new Map(rows.map((row) => [row.sig, row]));
      const added = rows.filter(({ sig }) => !known.has(sig));
      this.#rows = newestFirst([...added, ...this.#rows.map((row) => read.get(row.sig) ?? row)]);
      return;
    }
    // Between these and the older ones there may be others. But nodes that know the last days only take those for all. A
    // newer one that they don't know has never come about.
    const oldest = Math.min(...rows.map(({ slot }) => slot));
    const forgotten = cursor === null ? this.#rows.filter(({ slot }) => slot < oldest) : [];
    this.#rows = [...rows, ...forgotten];
    this.#cursor = forgotten.length > 0 ? this.#cursor : cursor;
    this.#isHeadLoaded = true;
  }

  async readOlder(): Promise<void> {
    const { cursor, rows } = await this.#read(this.#cursor);
    if (this.#access.isClosed) {
      return;
    }
    const known = new Set(this.#rows.map(({ sig }) => sig));
    this.#rows = newestFirst([...this.#rows, ...rows.filter(({ sig }) => !known.has(sig))]);
    this.#cursor = cursor;
  }

  /** A history that began at the service goes on there, and at the node when that fails. */
  async #read(
    from: Cursor | null,
  ): Promise<{ readonly rows: readonly SolanaTxRow[]; readonly cursor: Cursor | null }> {
    const { address, tokenAccounts } = this.#access.state();
    const service = this.#access.sideRpc();
    if (service && (from === null || from.isFromHelius)) {
      try {
        return withCursor(await heliusHistoryPage(service, address, from?.text ?? null), true);
      } catch (error) {
        AppLogger.w(`Solana history: Helius failed, reading the node: ${error}`);
      }
    }
    const oldest = this.#rows.at(-1)?.sig ?? null;
    const page = await rpcHistoryPage(await this.#access.rpc(), {
      address,
      tokenAccounts: tokenAccounts.keys(),
      cursor: from?.isFromHelius ? oldest : (from?.text ?? null),
      held: new Map(this.#rows.map((row) => [row.sig, row])),
    });
    return withCursor(page, false);
  }
}

function withCursor({ next, rows }: SolanaHistoryPage, isFromHelius: boolean) {
  return { rows, cursor: next === null ? null : { text: next, isFromHelius } };
}

/** An account that was found late brings older transactions with the newest page. */
function newestFirst(rows: readonly SolanaTxRow[]): readonly SolanaTxRow[] {
  return [...rows].sort((a, b) => b.slot - a.slot);
}
