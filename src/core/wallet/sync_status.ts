/** The steps of a pass, in their order. The three in the middle are the scan. */
export type SyncStage =
  'connecting' | 'waitingForBlocks' | 'gettingBlocks' | 'checkingBlocks' | 'updatingBalance';

/** What an engine tells beyond the heights. */
export interface SyncDetail {
  readonly stage: SyncStage;
  /** Bytes per second; 0 when unknown. */
  readonly downloadSpeed: number;
  readonly walletHeight: number;
  readonly daemonHeight: number;
  /** Where the scan began, or the restore height while none was seen. */
  readonly scanStartHeight: number | null;
}

/** How far a wallet is with the chain. Each report is a value of its own, equal to itself only. */
export abstract class SyncStatus {
  readonly detail: SyncDetail | null = null;
  /** From 0 to 1. */
  abstract readonly progress: number;
}

/** Every wallet starts with it. */
export class NotConnectedSyncStatus extends SyncStatus {
  static readonly instance = new NotConnectedSyncStatus();
  readonly progress = 0;

  private constructor() {
    super();
  }
}

export class ConnectingSyncStatus extends SyncStatus {
  static readonly instance = new ConnectingSyncStatus();
  readonly progress = 0;

  constructor(override readonly detail: SyncDetail | null = null) {
    super();
  }
}

interface SyncingFields {
  /** The wallet's height. */
  readonly current: number;
  /** The chain's height. */
  readonly target: number;
  /** Where this pass began. */
  readonly from?: number | null;
  readonly detail?: SyncDetail | null;
}

export class SyncingSyncStatus extends SyncStatus {
  readonly current: number;
  readonly target: number;
  readonly from: number | null;
  override readonly detail: SyncDetail | null;

  constructor({ current, target, from = null, detail = null }: SyncingFields) {
    super();
    this.current = current;
    this.target = target;
    this.from = from;
    this.detail = detail;
  }

  get progress(): number {
    return this.target < 1 ? 0 : clampFraction(this.current / this.target);
  }

  withDetail(detail: SyncDetail): SyncingSyncStatus {
    return new SyncingSyncStatus({ ...this, detail });
  }

  override toString(): string {
    const from = this.from === null ? '' : ` from ${this.from}`;
    return `SyncingSyncStatus(${this.current}/${this.target}${from})`;
  }
}

/** For engines that tell a share in place of heights. */
export class ScanningSyncStatus extends SyncStatus {
  constructor(
    readonly fraction: number,
    readonly approximate: boolean,
    override readonly detail: SyncDetail | null = null,
  ) {
    super();
  }

  get progress(): number {
    return clampFraction(this.fraction);
  }

  withDetail(detail: SyncDetail): ScanningSyncStatus {
    return new ScanningSyncStatus(this.fraction, this.approximate, detail);
  }

  override toString(): string {
    const approximate = this.approximate ? ', approximate' : '';
    return `ScanningSyncStatus(${Math.round(this.fraction * 100)}%${approximate})`;
  }
}

export class SyncedSyncStatus extends SyncStatus {
  static readonly instance = new SyncedSyncStatus(false);
  /** The same with something new, such as a payment: whoever shows the wallet reads it anew at once. */
  static readonly withNews = new SyncedSyncStatus(true);
  readonly progress = 1;

  private constructor(readonly hasNews: boolean) {
    super();
  }
}

export class FailedSyncStatus extends SyncStatus {
  readonly progress = 0;

  constructor(readonly lastError: string | null = null) {
    super();
  }
}

/** The engine has ended. No other node helps, only opening the wallet anew, so this is the wallet's last status. */
export class EngineStoppedSyncStatus extends FailedSyncStatus {}

function clampFraction(fraction: number): number {
  return Math.min(Math.max(fraction, 0), 1);
}
