import type { ZcashEngineNote, ZcashEngineTransaction, ZcashMigration } from '#/platform/engines/zcash_calls';
import { AssetBalance } from '../../assets/asset_balance';
import { nativeAsset } from '../../assets/native_asset';
import { CoinType } from '../../coins/coin_type';
import { EngineUnresponsiveException } from '../../error/exceptions';
import { AppLogger } from '../../utils/logger';
import { PoolMigrationStatus } from '../pool_migration';
import type { PoolName } from '../pool_name';
import type { WalletTransfer } from '../wallet_transfer';
import { PendingRows, pendingAmount } from './pending_rows';
import { spendBreakdown, sumOf, type ZcashSpendBreakdown } from './spend_breakdown';
import type { ZcashSession } from './zcash_session';
import { zcashTransferFrom } from './zcash_transfer_from';

/** In the engine's order. */
export const poolNames: readonly PoolName[] = ['transparent', 'sapling', 'orchard', 'ironwood'];

/** What the engine said at one time. Kept together, so that no payment counts twice or not at all. */
interface Snapshot {
  readonly pools: readonly bigint[];
  readonly notes: readonly ZcashEngineNote[];
  readonly transfers: readonly WalletTransfer[];
  readonly migration: PoolMigrationStatus;
}

interface ZcashReadsParts {
  readonly now: () => Date;
  /** Throws while the wallet is not open. */
  readonly session: () => ZcashSession;
  /** The rows of payments that the history can lack. */
  readonly payments: () => readonly WalletTransfer[];
  /** The engine is busy: what it said before has to do. */
  readonly isScanning: () => boolean;
}

/** What the wallet tells of its funds and its history. Screens never wait for a scan. */
export class ZcashReads {
  readonly #parts: ZcashReadsParts;
  readonly pending: PendingRows;
  /** How far the chain is, as far as the wallet knows. */
  tipHeight = 0;
  /** The same, as the mempool's watch tells; 0 before it does. */
  feedTip = 0;
  /** The server has told what scanning leaves out. Before that, all that a payment has cost can look like its fee. */
  hasAllDetails = false;
  #snapshot: Snapshot | null = null;
  #isOutdated = false;
  #turn = 0;
  #shownTurn = 0;
  #isIronwoodActive = false;
  /** Of mined transactions, by id: they don't change any more. */
  readonly #breakdowns = new Map<string, ZcashSpendBreakdown | null>();

  constructor(parts: ZcashReadsParts) {
    this.#parts = parts;
    this.pending = new PendingRows(parts.payments);
  }

  /** The rows that were read last, without those that are on their way. */
  get knownTransfers(): readonly WalletTransfer[] {
    return this.#snapshot?.transfers ?? [];
  }

  /** Something in the engine has changed that no pass will tell of. */
  outdate(): void {
    this.#isOutdated = true;
  }

  /** Only a pass asks, because the answer comes from the server: screens don't wait for one. Never rejects. */
  async askForIronwood(session: ZcashSession): Promise<void> {
    // Once active it stays so.
    this.#isIronwoodActive ||= await session.isIronwoodActive().catch((error) => {
      AppLogger.d(`Zcash: nobody knows whether Ironwood is active: ${error}`);
      return false;
    });
  }

  /** Reads all anew. Never rejects: what was read before stays. False when the engine doesn't answer any more. */
  async refresh(session = this.#parts.session()): Promise<boolean> {
    try {
      await this.#read(session);
      return true;
    } catch (error) {
      AppLogger.w(`Zcash read-cache refresh failed (non-fatal): ${error}`);
      return !(error instanceof EngineUnresponsiveException);
    }
  }

  async balance(): Promise<AssetBalance> {
    const { notes, pools, transfers } = await this.#current();
    const all = sumOf(pools) + pendingAmount(this.pending.missingIn(transfers));
    const total = all < 0n ? 0n : all;
    const unlocked = zcashUnlockedBalance(notes, this.tipHeight);
    return new AssetBalance({
      asset: nativeAsset(CoinType.zcash),
      total,
      unlocked: unlocked < total ? unlocked : total,
    });
  }

  async poolBalances(): Promise<ReadonlyMap<PoolName, bigint>> {
    const { pools } = await this.#current();
    return new Map(poolNames.map((name, pool) => [name, pools[pool] ?? 0n]));
  }

  async shieldableBalance(): Promise<bigint> {
    return zcashShieldableBalance((await this.#current()).notes);
  }

  async migration(): Promise<PoolMigrationStatus> {
    return (await this.#current()).migration;
  }

  /** Those on their way first. */
  async transfers(): Promise<readonly WalletTransfer[]> {
    const { transfers } = await this.#current();
    return [...this.pending.missingIn(transfers), ...transfers];
  }

  async #current(): Promise<Snapshot> {
    const session = this.#parts.session();
    if (this.#snapshot && (!this.#isOutdated || this.#parts.isScanning() || session.hasEnded)) {
      return this.#snapshot;
    }
    return this.#read(session);
  }

  async #read(session: ZcashSession): Promise<Snapshot> {
    const turn = ++this.#turn;
    this.#isOutdated = false;
    const snapshot = await this.#ask(session).catch((error) => {
      this.outdate();
      throw error;
    });
    if (turn > this.#shownTurn) {
      this.#shownTurn = turn;
      this.#snapshot = snapshot;
      this.pending.prune(snapshot.transfers, { feedTip: this.feedTip, tip: this.tipHeight });
    }
    return snapshot;
  }

  async #ask(session: ZcashSession): Promise<Snapshot> {
    const [pools, notes, records, migration] = await Promise.all([
      session.balance(),
      session.notes(),
      session.transactions(),
      this.#isIronwoodActive ? session.migration().then(migrationStatus) : PoolMigrationStatus.none,
    ]);
    return { pools, notes, migration, transfers: await this.#transfersOf(session, records) };
  }

  #transfersOf(session: ZcashSession, records: readonly ZcashEngineTransaction[]): Promise<WalletTransfer[]> {
    const now = this.#parts.now();
    const { tipHeight } = this;
    return Promise.all(
      records.map(async (record) => {
        const breakdown = await this.#breakdownOf(session, record);
        return zcashTransferFrom({ breakdown, now, record, tipHeight });
      }),
    );
  }

  async #breakdownOf(
    session: ZcashSession,
    { height, row, txid }: ZcashEngineTransaction,
  ): Promise<ZcashSpendBreakdown | null> {
    const known = height < 1 ? undefined : this.#breakdowns.get(txid);
    if (known !== undefined) {
      return known;
    }
    const details = await session.transactionDetails(row);
    const breakdown = details && spendBreakdown(details, session.ownAddresses);
    if (height >= 1 && this.hasAllDetails) {
      this.#breakdowns.set(txid, breakdown);
    }
    return breakdown;
  }
}

/** What can be spent now: confirmed, and kept back for nothing. */
const zcashUnlockedBalance = (notes: readonly ZcashEngineNote[], tipHeight: number): bigint =>
  sumOf(
    notes
      .filter(({ height, isLocked }) => !isLocked && height > 0 && height <= tipHeight)
      .map(({ value }) => value),
  );

export const zcashShieldableBalance = (notes: readonly ZcashEngineNote[]): bigint =>
  sumOf(notes.filter(({ isLocked, pool }) => pool === 0 && !isLocked).map(({ value }) => value));

function migrationStatus(migration: ZcashMigration): PoolMigrationStatus {
  return new PoolMigrationStatus({
    notesLeft: migration.notesToSplit + migration.notesToMove,
    progress: Math.min(Math.max(migration.progress, 0), 1),
    amountLeft: migration.amountLeft,
  });
}
