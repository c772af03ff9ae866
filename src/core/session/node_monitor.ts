/*
 * Turns the open wallet's sync statuses, its doubts about the node and a comparison with other
 * nodes into one connection state, and notifies listeners when that changes. A new wallet in the
 * session, a status, the end of a doubt and a finished comparison all lead to the same look, which
 * works out node and state anew. While the wallet still connects, a timer decides when patience
 * ends. The wait and the comparison belong to one node and are dropped together when the wallet or
 * its node changes.
 */
import type { Cancel } from '#/toolkit/cancel';
import { ChangeNotifier } from '#/toolkit/change_notifier';
import { equals } from '#/toolkit/equality';
import { token } from '#/toolkit/locator';
import { startTimer } from '#/toolkit/timers';
import type { DaemonNode } from '../nodes/daemon_node';
import { engineNodeAddress } from '../nodes/engine_node_address';
import type { NodeSelectionService } from '../nodes/node_selection_service';
import { AppLogger } from '../utils/logger';
import { capabilityOf } from '../wallet/capability_of';
import type { LifecycleWallet } from '../wallet/lifecycle_wallet';
import {
  ConnectingSyncStatus,
  EngineStoppedSyncStatus,
  FailedSyncStatus,
  NotConnectedSyncStatus,
  SyncedSyncStatus,
  type SyncStatus,
} from '../wallet/sync_status';
import { NodeConnection, type NodeConnectionState } from './node_connection';
import { type ComparedNodes, NodeLag } from './node_lag';
import type { WalletSessionManager } from './wallet_session_manager';

/** Longer than any node that works takes to answer. */
const patienceMs = 10_000;

export type MonitoredNodes = ComparedNodes & Pick<NodeSelectionService, 'activeNode' | 'nodeAt'>;

/** Watches how the open wallet gets on with the node that it asks. */
export class NodeMonitor extends ChangeNotifier {
  readonly #session: Pick<WalletSessionManager, 'addListener' | 'wallet'>;
  readonly #nodes: MonitoredNodes;
  readonly #lag: NodeLag;
  #wallet: LifecycleWallet | null = null;
  #connection: NodeConnection | null = null;
  #cancelStatuses: Cancel = () => {};
  #cancelDoubts: Cancel = () => {};
  /** Null unless the wallet waits for its node's first answer. */
  #cancelWait: Cancel | null = null;

  constructor(session: Pick<WalletSessionManager, 'addListener' | 'wallet'>, nodes: MonitoredNodes) {
    super();
    this.#session = session;
    this.#nodes = nodes;
    this.#lag = new NodeLag(nodes, () => this.#look());
    session.addListener(() => this.#followSession());
    // The session may hold a wallet already, of which the listener would not tell.
    this.#followSession();
  }

  /** Null while no wallet is open. */
  get connection(): NodeConnection | null {
    return this.#connection;
  }

  get isUnreachable(): boolean {
    return this.#connection?.state === 'unreachable';
  }

  /** Compares the node with the others now, because somebody wants to know. Never rejects. */
  async compareNow(): Promise<void> {
    await this.#lag.compareNow();
    const wallet = this.#wallet;
    if (wallet && this.#lag.isSilent && !wallet.isNodeInDoubt.value) {
      await lookAtChain(wallet); // It may get on with the node all the same: some are only slow.
    }
  }

  #followSession(): void {
    const { wallet } = this.#session;
    if (wallet !== this.#wallet) {
      this.#wallet = wallet;
      this.#cancelStatuses();
      this.#cancelDoubts();
      this.#forgetNode();
      // Clears the old connection before the next look, so that neither unreachable nor its date
      // carries over to a new wallet at the same address.
      this.#set(null);
      this.#look();
      this.#cancelStatuses = wallet?.syncStatus.listen(() => this.#look()) ?? (() => {});
      this.#cancelDoubts = wallet?.isNodeInDoubt.addListener(() => this.#onDoubt(wallet)) ?? (() => {});
    }
  }

  /** A synced wallet goes on saying so for a while, so the node itself is asked how it is. */
  #onDoubt({ isNodeInDoubt }: LifecycleWallet): void {
    // A doubt alone changes nothing: the comparison ends in a look, which needs the node's silence
    // as well.
    if (isNodeInDoubt.value) {
      void this.#lag.compareNow();
    } else {
      this.#look();
    }
  }

  #look(): void {
    if (!this.#wallet) {
      return;
    }
    const { currentSyncStatus: status } = this.#wallet;
    const node = this.#nodeOf(this.#wallet);
    // Must come before follow below, which ignores a node while it still has another one.
    if (node.address !== this.#connection?.node.address) {
      // What was seen of another one says nothing of this one.
      this.#forgetNode();
    }
    if (status instanceof ConnectingSyncStatus || status instanceof NotConnectedSyncStatus) {
      this.#wait(node);
      return;
    }
    // Without this a running wait would later mark the node unreachable, although the wallet has
    // got past connecting.
    this.#endWait();
    if (status instanceof SyncedSyncStatus) {
      this.#lag.follow(node);
    }
    this.#show(node, this.#stateAt(status, this.#wallet.isNodeInDoubt.value));
  }

  #stateAt(status: SyncStatus, isInDoubt: boolean): NodeConnectionState {
    if (status instanceof FailedSyncStatus) {
      // A stopped engine is also a failed status, but says nothing about the node.
      return status instanceof EngineStoppedSyncStatus ? 'unknown' : 'unreachable';
    }
    if (isInDoubt && this.#lag.isSilent) {
      return 'unreachable';
    }
    // Blocks from an earlier comparison may remain while the wallet syncs again; 42 of them then
    // still give answering.
    return status instanceof SyncedSyncStatus && this.#lag.blocks > 0 ? 'behind' : 'answering';
  }

  #nodeOf({ coin, nodeUrl }: LifecycleWallet): DaemonNode {
    return nodeUrl === null
      ? this.#nodes.activeNode(coin)
      : this.#nodes.nodeAt(coin, engineNodeAddress(nodeUrl));
  }

  #wait(node: DaemonNode): void {
    // A node shown as unreachable stays so while it is tried again, rather than turning unknown at
    // each attempt.
    const isTriedAgain = this.isUnreachable && this.#connection?.node.address === node.address;
    if (!this.#cancelWait && !isTriedAgain) {
      const since = new Date();
      this.#show(node, 'unknown', since);
      // Passes the start of the wait: one begun at 12:00:00 shows unreachable at 12:00:10, since
      // 12:00:00.
      this.#cancelWait = startTimer(patienceMs, () => this.#show(node, 'unreachable', since));
    }
  }

  #endWait(): void {
    this.#cancelWait?.();
    this.#cancelWait = null;
  }

  #forgetNode(): void {
    // The timer of the wait holds the old node and would show it later.
    this.#endWait();
    this.#lag.forget();
  }

  #show(node: DaemonNode, state: NodeConnectionState, since = new Date()): void {
    const shown = this.#connection;
    const isSame = shown?.state === state && shown.node.address === node.address;
    const blocksBehind = state === 'behind' ? this.#lag.blocks : 0;
    // A lag that grows from 5 to 42 blocks gives a new connection with the old date.
    this.#set(new NodeConnection({ node, state, blocksBehind, since: isSame ? shown.since : since }));
  }

  #set(connection: NodeConnection | null): void {
    if (!equals(connection, this.#connection)) {
      this.#connection = connection;
      this.notifyListeners();
    }
  }
}

async function lookAtChain(wallet: LifecycleWallet): Promise<void> {
  try {
    // A wallet without this capability is left alone; a rejection is logged, so that compareNow
    // does not reject.
    await capabilityOf(wallet, 'SyncNowOps')?.syncNow();
  } catch (error) {
    AppLogger.w(`The wallet could not look whether its node still answers: ${error}`);
  }
}

export const nodeMonitorToken = token<NodeMonitor>('NodeMonitor');
