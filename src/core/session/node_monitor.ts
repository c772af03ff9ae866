import type { Cancel } from '#/toolkit/cancel';
import { ChangeNotifier } from '#/toolkit/change_notifier';
import { token } from '#/toolkit/locator';
import { startTimer } from '#/toolkit/timers';
import type { LifecycleWallet } from '../wallet/lifecycle_wallet';
import {
  ConnectingSyncStatus,
  EngineStoppedSyncStatus,
  FailedSyncStatus,
  NotConnectedSyncStatus,
  type SyncStatus,
} from '../wallet/sync_status';
import type { WalletSessionManager } from './wallet_session_manager';

/** Longer than any node that works takes to answer. */
const patienceMs = 10_000;

/** Whether the network of the open wallet can't be reached: its nodes have failed, or none has answered for a while. */
export class NodeMonitor extends ChangeNotifier {
  readonly #session: Pick<WalletSessionManager, 'addListener' | 'wallet'>;
  #wallet: LifecycleWallet | null = null;
  #isUnreachable = false;
  #cancelStatuses: Cancel = () => {};
  /** Null unless the wallet waits for a node. */
  #cancelWait: Cancel | null = null;

  constructor(session: Pick<WalletSessionManager, 'addListener' | 'wallet'>) {
    super();
    this.#session = session;
    session.addListener(() => this.#followSession());
    this.#followSession();
  }

  get isUnreachable(): boolean {
    return this.#isUnreachable;
  }

  #followSession(): void {
    const { wallet } = this.#session;
    if (wallet === this.#wallet) {
      return;
    }
    this.#wallet = wallet;
    this.#cancelStatuses();
    this.#endWait(false);
    if (wallet) {
      this.#note(wallet.currentSyncStatus);
      this.#cancelStatuses = wallet.syncStatus.listen((status) => this.#note(status));
    }
  }

  #note(status: SyncStatus): void {
    const isWaiting = status instanceof ConnectingSyncStatus || status instanceof NotConnectedSyncStatus;
    if (!isWaiting) {
      this.#endWait(status instanceof FailedSyncStatus && !(status instanceof EngineStoppedSyncStatus));
    } else if (!this.#cancelWait) {
      this.#set(false);
      this.#cancelWait = startTimer(patienceMs, () => this.#set(true));
    }
  }

  #endWait(isUnreachable: boolean): void {
    this.#cancelWait?.();
    this.#cancelWait = null;
    this.#set(isUnreachable);
  }

  #set(isUnreachable: boolean): void {
    if (isUnreachable !== this.#isUnreachable) {
      this.#isUnreachable = isUnreachable;
      this.notifyListeners();
    }
  }
}

export const nodeMonitorToken = token<NodeMonitor>('NodeMonitor');
