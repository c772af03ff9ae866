import type { DeviceClock } from '#/platform/clock/device_clock';
import { NetworkException, WalletException } from '../../error/exceptions';
import { nodeHost } from '../../nodes/node_host';
import { AppLogger } from '../../utils/logger';
import type { PassLoop } from '../sync/pass_loop';
import type { SyncStatusSource } from '../sync/sync_status_source';
import { SyncedSyncStatus, SyncingSyncStatus, type SyncStatus } from '../sync_status';
import { StallClock } from './stall_clock';
import type { ZcashReads } from './zcash_reads';
import type { ZcashSession } from './zcash_session';
import { zcashCatchUpVisible, zcashTipBehindWallet, zcashTipFloor } from './zcash_sync_rules';

/** So that a server that ends each scan early can't hold a pass for ever. */
const mostScans = 200;

/** Blocks were saved before it broke off, so the node does its work. */
export class ZcashScanBrokeOff extends NetworkException {}

interface ZcashPassParts {
  readonly clock: DeviceClock;
  readonly statuses: SyncStatusSource;
  readonly reads: ZcashReads;
  readonly sync: () => PassLoop;
  /** Null while the wallet is not open. */
  readonly session: () => ZcashSession | null;
  /** At the end of each good pass. */
  readonly onTip: (height: number) => void;
}

interface Round {
  readonly session: ZcashSession;
  readonly tip: number;
  readonly start: number;
  readonly isCurrent: () => boolean;
}

/** One look at the chain: the server's tip, the blocks up to it, and what they changed. */
export class ZcashPass {
  readonly #parts: ZcashPassParts;
  readonly #stall: StallClock;
  /** Null while no pass runs. */
  #session: ZcashSession | null = null;
  /** The scan that runs is to end. */
  #isCut = false;
  #isRewindDue = false;
  /** Where the catching up began that people are shown. */
  #catchUpStart: number | null = null;

  constructor(parts: ZcashPassParts) {
    this.#parts = parts;
    this.#stall = new StallClock(parts.clock, (stalledMs) => void this.#leaveStalledNode(stalledMs));
  }

  get isRunning(): boolean {
    return this.#session !== null;
  }

  /** No scan is expected to get on: the wallet is in the background, or closes. */
  rest(): void {
    this.#stall.stop();
  }

  /** Ends the scan that runs. What it has saved stays. */
  cut(): void {
    if (this.#session) {
      this.#isCut = true;
      void this.#session.cancelScan();
    }
  }

  /** The next pass begins at the wallet's birthday. */
  rewind(): void {
    this.#isRewindDue = true;
    this.cut();
  }

  /** Null when it was cut short. */
  async run(isCurrent: () => boolean): Promise<SyncStatus | null> {
    const session = this.#parts.session();
    if (!session) {
      return null;
    }
    this.#session = session;
    this.#isCut = false;
    try {
      return await this.#run(session, isCurrent);
    } finally {
      this.#session = null;
    }
  }

  async #run(session: ZcashSession, isCurrent: () => boolean): Promise<SyncStatus | null> {
    const { onTip, reads, statuses, sync } = this.#parts;
    const { nodeUrl } = sync();
    const isLeft = () => this.#isCut || !isCurrent();
    const { scanned, tip } = await this.#look(session, nodeUrl).catch((error) => {
      this.#stall.restart();
      throw error;
    });
    if (isLeft()) {
      return null;
    }
    const start = scanned ?? session.birthday;
    const end =
      start < tip ? await this.#catchUp({ session, tip, start, isCurrent: () => !isLeft() }) : start;
    if (isLeft()) {
      return null;
    }
    reads.tipHeight = Math.max(tip, scanned ?? 0);
    await reads.refresh(session);
    if (isLeft()) {
      return null;
    }
    const isBehind = zcashCatchUpVisible(end, statuses.hasSyncedThisSession, tip);
    const synced = end > start ? SyncedSyncStatus.withNews : SyncedSyncStatus.instance;
    const status = isBehind ? this.#syncing(end, tip) : synced;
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

  async #look(session: ZcashSession, nodeUrl: string) {
    await session.bindServer(nodeUrl);
    if (this.#isRewindDue) {
      await session.rewindTo(session.birthday);
      this.#isRewindDue = false;
      this.#catchUpStart = null;
    }
    const tip = await session.chainHeight();
    if (tip < zcashTipFloor) {
      AppLogger.w(
        `Zcash: ${nodeHost(nodeUrl)} reports tip ${tip}, below block ${zcashTipFloor} the chain has passed; failing over`,
      );
      void this.#parts.sync().failOver();
      throw new WalletException(`Server tip ${tip} is below ${zcashTipFloor}`);
    }
    const scanned = await session.scannedHeight();
    if (scanned !== null && zcashTipBehindWallet(scanned, tip)) {
      AppLogger.w(
        `Zcash: ${nodeHost(nodeUrl)} reports tip ${tip}, behind block ${scanned} this wallet has scanned; ignoring it`,
      );
      throw new WalletException(`Server tip ${tip} is behind the wallet (${scanned})`);
    }
    return { tip, scanned };
  }

  /** Gives how far the wallet has scanned now. */
  async #catchUp(round: Round): Promise<number> {
    const { isCurrent, session, start, tip } = round;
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
    this.#stall.start();
    show(start);
    let highest = start;
    const onProgress = (height: number | null) => {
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
    if (isCurrent()) {
      await this.#stall.without(() => session.fetchTransactionDetails());
    }
    return end;
  }

  async #scan(
    { isCurrent, session, start, tip }: Round,
    onProgress: (height: number | null) => void,
  ): Promise<number> {
    let end = start;
    for (let count = 0; end < tip && isCurrent() && count < mostScans; count++) {
      await session.scan(tip, onProgress);
      const scanned = (await session.scannedHeight()) ?? end;
      if (scanned <= end) {
        break;
      }
      end = scanned;
    }
    return end;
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
