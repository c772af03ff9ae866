import type { DeviceClock } from '#/platform/clock/device_clock';
import { startTimer } from '#/toolkit/timers';
import { EngineUnresponsiveException, NetworkException, WalletException } from '../../error/exceptions';
import { nodeHost } from '../../nodes/node_host';
import { AppLogger } from '../../utils/logger';
import { correctedZcashStart, zcashTipFloor } from '../estimate_zcash_restore_height';
import type { PaymentsUnderWay } from '../payments/payments_under_way';
import type { PassLoop } from '../sync/pass_loop';
import type { SyncStatusSource } from '../sync/sync_status_source';
import { SyncedSyncStatus, SyncingSyncStatus, type SyncStatus } from '../sync_status';
import { StallClock } from './stall_clock';
import type { ZcashReads } from './zcash_reads';
import type { ZcashSession } from './zcash_session';
import { saplingActivationHeight, zcashCatchUpVisible, zcashTipBehindWallet } from './zcash_sync_rules';

/** So that a server that ends each scan early can't hold a pass for ever. */
const mostScans = 200;
/** How long a scan may take to end when it is told to. */
const cutLimitMs = 15_000;

/** Of so many in a row that the engine left without an answer, the last one ends it: only a new one helps then. */
const mostSilentPasses = 3;
/** Enough to be led to another server. After that the wallet does without what no server tells. */
const mostPassesForDetails = 3;

/** Blocks were saved before it broke off, so the node does its work. */
export class ZcashScanBrokeOff extends NetworkException {}

/** By then another server was asked. */
const sureEarlyTips = 5;

interface ZcashPassParts {
  readonly clock: DeviceClock;
  readonly statuses: SyncStatusSource;
  readonly reads: ZcashReads;
  readonly sync: () => PassLoop;
  /** Null while the wallet is not open. */
  readonly session: () => ZcashSession | null;
  /** From a phrase, and not opened again since. */
  readonly isRestored: () => boolean;
  /** Forgets all that was scanned. Gives the session in which the scan begins at this height. */
  readonly beginAt: (height: number) => Promise<ZcashSession>;
  readonly payments: () => Pick<PaymentsUnderWay<never>, 'follow'>;
  /** At the end of each good pass. */
  readonly onTip: (height: number) => void;
}

/** What others do to the pass that runs. */
interface Running {
  session: ZcashSession;
  /** It is to end, and tells nothing any more. */
  isCut: boolean;
  /** Goes on without the scan, which may never end. */
  abandonScan: () => void;
}

interface Round {
  readonly running: Running;
  readonly tip: number;
  readonly start: number;
  readonly isCurrent: () => boolean;
}

/** One look at the chain: the server's tip, the blocks up to it, and what they changed. */
export class ZcashPass {
  readonly #parts: ZcashPassParts;
  readonly #stall: StallClock;
  /** Null while no pass runs. */
  #running: Running | null = null;
  /** The height from which all is to be scanned anew. Stays until that has begun. */
  #newStart: number | null = null;
  #silentPasses = 0;
  /** Passes in a row that ended because the server didn't tell the details of payments. */
  #passesForDetails = 0;
  /** Passes in a row whose server ended before the first block to scan. */
  #earlyTips = 0;
  /** Where the catching up began that people are shown. */
  #catchUpStart: number | null = null;
  /** How far the wallet was when it last told that it is synced. */
  #toldHeight: number | null = null;

  constructor(parts: ZcashPassParts) {
    this.#parts = parts;
    this.#stall = new StallClock(parts.clock, (stalledMs) => void this.#leaveStalledNode(stalledMs));
  }

  get isRunning(): boolean {
    return this.#running !== null;
  }

  /** No scan is expected to get on: the wallet is in the background, or closes. */
  rest(): void {
    this.#stall.stop();
  }

  /** Ends the scan that runs. What it has saved stays. */
  cut(): void {
    const running = this.#running;
    if (running && !running.isCut) {
      running.isCut = true;
      void running.session.cancelScan();
      startTimer(cutLimitMs, () => running.abandonScan());
    }
  }

  /** The next pass begins where the oldest wallets do: the wallet's own start can be what is wrong. */
  rescan(): void {
    this.#newStart = saplingActivationHeight;
    this.cut();
  }

  /** Null when it was cut short. */
  async run(isCurrent: () => boolean): Promise<SyncStatus | null> {
    const session = this.#parts.session();
    if (!session) {
      return null;
    }
    const running: Running = { session, isCut: false, abandonScan: () => {} };
    this.#running = running;
    try {
      const status = await this.#run(running, isCurrent);
      this.#silentPasses = status ? 0 : this.#silentPasses; // One that was cut short says nothing.
      return status;
    } catch (error) {
      if (error instanceof EngineUnresponsiveException) {
        this.#onSilence(running.session);
      }
      throw error;
    } finally {
      this.#running = null;
    }
  }

  #onSilence(session: ZcashSession): void {
    this.#silentPasses += 1;
    if (this.#silentPasses >= mostSilentPasses) {
      AppLogger.w('Zcash: the engine does not answer any more; ending it');
      void session.abandon();
    }
  }

  async #run(running: Running, isCurrent: () => boolean): Promise<SyncStatus | null> {
    const { onTip, payments, reads, statuses, sync } = this.#parts;
    const { nodeUrl } = sync();
    const isLeft = () => running.isCut || !isCurrent();
    const { scanned, tip } = await this.#look(running, nodeUrl).catch((error) => {
      this.#stall.restart();
      throw error;
    });
    const { session } = running;
    if (isLeft()) {
      return null;
    }
    const start = scanned ?? session.birthday;
    const end =
      start < tip ? await this.#catchUp({ running, tip, start, isCurrent: () => !isLeft() }) : start;
    if (!isLeft() && !reads.hasAllDetails) {
      await this.#learnDetails(session);
    }
    if (isLeft()) {
      return null;
    }
    reads.tipHeight = Math.max(tip, scanned ?? 0);
    await reads.askForIronwood(session);
    if (!(await reads.refresh(session))) {
      throw new EngineUnresponsiveException('The wallet engine does not answer');
    }
    if (isLeft()) {
      return null;
    }
    const hasSettled = await payments().follow();
    if (isLeft()) {
      return null;
    }
    const isBehind = zcashCatchUpVisible(end, statuses.hasSyncedThisSession, tip);
    const status = isBehind ? this.#syncing(end, tip) : this.#synced(start, end, hasSettled);
    if (end >= tip) {
      this.#stall.stop();
    }
    if (!isBehind) {
      this.#catchUpStart = null;
    }
    onTip(tip);
    AppLogger.i(
      `Zcash sync: scanned=${end} tip=${tip} node=${nodeHost(nodeUrl)} → ${status.constructor.name}`,
    );
    return status;
  }

  async #look(running: Running, nodeUrl: string) {
    if (this.#newStart !== null) {
      await this.#beginAt(running, this.#newStart);
    }
    const { session } = running;
    await session.bindServer(nodeUrl);
    // Before the server is asked, so that nobody takes a silent engine for a silent server.
    const scanned = await session.scannedHeight();
    const tip = await session.chainHeight();
    if (tip < zcashTipFloor) {
      AppLogger.w(
        `Zcash: ${nodeHost(nodeUrl)} reports tip ${tip}, below block ${zcashTipFloor} the chain has passed; failing over`,
      );
      void this.#parts.sync().failOver();
      throw new WalletException(`Server tip ${tip} is below ${zcashTipFloor}`);
    }
    this.#earlyTips = scanned === null && tip < session.birthday ? this.#earlyTips + 1 : 0;
    const corrected =
      this.#earlyTips > 0
        ? correctedZcashStart({
            start: session.birthday,
            tip,
            isSure: this.#earlyTips >= sureEarlyTips,
            isRestored: this.#parts.isRestored(),
          })
        : null;
    if (corrected !== null) {
      AppLogger.w(`Zcash: the scan was to start at ${session.birthday}, ahead of the chain (${tip})`);
      this.#newStart = corrected;
      await this.#beginAt(running, corrected);
      return { tip, scanned };
    }
    // The chain was there already when the wallet was made.
    const known = scanned ?? session.birthday;
    if (zcashTipBehindWallet(known, tip)) {
      AppLogger.w(
        `Zcash: ${nodeHost(nodeUrl)} reports tip ${tip}, behind block ${known} this wallet has scanned; ignoring it`,
      );
      throw new WalletException(`Server tip ${tip} is behind the wallet (${known})`);
    }
    return { tip, scanned };
  }

  async #beginAt(running: Running, height: number): Promise<void> {
    running.session = await this.#parts.beginAt(height);
    // A rescan can have been asked for meanwhile.
    this.#newStart = this.#newStart === height ? null : this.#newStart;
    this.#catchUpStart = null;
    this.#toldHeight = null;
  }

  /** Gives how far the wallet has scanned now. */
  async #catchUp(round: Round): Promise<number> {
    const { isCurrent, start, tip } = round;
    const { statuses } = this.#parts;
    const isVisible = zcashCatchUpVisible(start, statuses.hasSyncedThisSession, tip);
    const show = (height: number) => {
      if (isVisible && isCurrent()) {
        statuses.emit(this.#syncing(height, tip));
      }
    };
    if (isVisible) {
      this.#catchUpStart ??= start;
    }
    this.#parts.reads.hasAllDetails = false;
    this.#stall.start();
    show(start);
    let highest = start;
    const onProgress = (height: number | null) => {
      if (!isCurrent()) {
        return; // The next pass has its own.
      }
      this.#stall.restart();
      if (height !== null) {
        highest = Math.max(highest, height);
        show(height);
      }
    };
    const end = await this.#scan(round, onProgress).catch((error) => {
      if (!isCurrent()) {
        return start; // It was told to end.
      }
      throw highest > start ? new ZcashScanBrokeOff(`after saving blocks up to ${highest}: ${error}`) : error;
    });
    return end;
  }

  async #learnDetails(session: ZcashSession): Promise<void> {
    try {
      await this.#stall.without(() => session.fetchTransactionDetails());
      this.#parts.reads.hasAllDetails = true;
      this.#passesForDetails = 0;
    } catch (error) {
      if (this.#passesForDetails < mostPassesForDetails) {
        this.#passesForDetails += 1;
        throw error;
      }
      AppLogger.w(`Zcash: going on without the details of payments: ${error}`);
    }
  }

  async #scan(
    { isCurrent, running, start, tip }: Round,
    onProgress: (height: number | null) => void,
  ): Promise<number> {
    const { session } = running;
    const abandoned = Promise.withResolvers<void>();
    running.abandonScan = abandoned.resolve;
    let end = start;
    for (let count = 0; end < tip && isCurrent() && count < mostScans; count++) {
      await Promise.race([session.scan(tip, onProgress), abandoned.promise]);
      if (!isCurrent()) {
        break;
      }
      const scanned = (await session.scannedHeight()) ?? end;
      if (scanned <= end) {
        break;
      }
      end = scanned;
    }
    return end;
  }

  #synced(start: number, end: number, hasSettled: boolean): SyncStatus {
    // An earlier pass may have scanned too, and failed or been cut before it told.
    const hasNews = hasSettled || end > start || end !== (this.#toldHeight ?? end);
    this.#toldHeight = end;
    return hasNews ? SyncedSyncStatus.withNews : SyncedSyncStatus.instance;
  }

  #syncing(current: number, target: number): SyncStatus {
    return new SyncingSyncStatus({ current, target, from: this.#catchUpStart });
  }

  async #leaveStalledNode(stalledMs: number): Promise<void> {
    const sync = this.#parts.sync();
    const seconds = Math.trunc(stalledMs / 1000);
    AppLogger.w(`Zcash: no scan progress for ${seconds}s on ${nodeHost(sync.nodeUrl)}; switching server`);
    this.cut();
    await sync.failOver();
  }
}
