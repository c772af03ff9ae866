/*
 * Turns the sync status, the coin and the node's connection into a title, text, icon and mood for
 * the user. `explainStatus` goes through the cases from the most to the least pressing and takes
 * the first that fits, so their order decides what is said. `explainSync` then adds a sentence for
 * older Monero blocks where it applies. Nothing is stored; the same input gives the same
 * explanation.
 */
import { chainCapabilities } from '#/config/chain_capabilities';
import { CoinType } from '#/core/coins/coin_type';
import type { NodeConnection } from '#/core/session/node_connection';
import {
  ConnectingSyncStatus,
  EngineStoppedSyncStatus,
  FailedSyncStatus,
  ScanningSyncStatus,
  SyncedSyncStatus,
  SyncingSyncStatus,
  type SyncStage,
  type SyncStatus,
} from '#/core/wallet/sync_status';
import type { Icon } from '#/design_system/icons/create_icon';
import {
  BroadcastIcon,
  CheckCircleIcon,
  CloudOffIcon,
  CloudSyncIcon,
  ErrorCircleIcon,
  RadarIcon,
  RestoreIcon,
} from '#/design_system/icons/icons';
import { SyncDetailsMessages } from '#/l10n/sync_details_messages';
import { groupedNumber } from './grouped_number';

/** "sync": all goes on as it should. */
export type SyncMood = 'sync' | 'done' | 'failed' | 'idle';

/**
 * `mood` sums up the case for whoever shows it, so that they need not look at the status again.
 */
export interface SyncExplanation {
  readonly title: string;
  readonly body: string;
  readonly icon: Icon;
  readonly mood: SyncMood;
}

/**
 * The record has to name every `SyncStage`, so a new stage without a text does not compile.
 */
const stageBodies: Record<SyncStage, string> = {
  connecting: SyncDetailsMessages.stageConnecting,
  waitingForBlocks: SyncDetailsMessages.stageWaitingForBlocks,
  gettingBlocks: SyncDetailsMessages.stageGettingBlocks,
  checkingBlocks: SyncDetailsMessages.stageCheckingBlocks,
  updatingBalance: SyncDetailsMessages.stageUpdatingBalance,
};

/** Since this block, payments tell most Monero wallets that they are not meant. */
const firstQuickMoneroBlock = 2_688_888;

interface ExplainOptions {
  /** The wallet reads its history for the first time since it was restored. */
  readonly isRestoring: boolean;
  /**
   * The node's state can outweigh the wallet's own status, even one that says it is synced.
   */
  readonly connection: NodeConnection;
}

/** What the wallet does, in plain words. */
export function explainSync(status: SyncStatus, coin: CoinType, options: ExplainOptions): SyncExplanation {
  const explanation = explainStatus(status, coin, options);
  // The mood is checked as well: with an unreachable node the status may still be syncing at block
  // 2,688,000, but the text then speaks of the node, and slow blocks would not explain anything.
  const isSlow =
    coin === CoinType.monero &&
    status instanceof SyncingSyncStatus &&
    status.current < firstQuickMoneroBlock &&
    explanation.mood === 'sync';
  // A copy is made, as some explanations are constants shared by all calls.
  return isSlow
    ? { ...explanation, body: `${explanation.body} ${SyncDetailsMessages.olderMoneroBlocksBody}` }
    : explanation;
}

function explainStatus(
  status: SyncStatus,
  coin: CoinType,
  { isRestoring, connection: { blocksBehind, state } }: ExplainOptions,
): SyncExplanation {
  // Coins with shielded pools get their own texts for restoring and syncing.
  const { shieldedPools: isShielded } = chainCapabilities[coin.name];
  const isScanOrSync = status instanceof ScanningSyncStatus || status instanceof SyncingSyncStatus;
  // A failed status passes on to the cases below, since it may name its own cause.
  if (state === 'unreachable' && !(status instanceof FailedSyncStatus)) {
    return { ...failed, body: SyncDetailsMessages.syncDetailsUnreachableBody(coin.displayName) };
  }
  // Comes before the wallet's status: it may have reached the node's last block while the node
  // itself lacks some.
  if (state === 'behind') {
    return { ...behind, body: SyncDetailsMessages.syncDetailsBehindBody(groupedNumber(blocksBehind)) };
  }
  // A known stage says more than the general texts, so it comes before them. While restoring, just
  // the title and icon tell of it.
  if (status.detail) {
    return {
      ...(isRestoring ? restoring : syncing),
      body: stageBodies[status.detail.stage],
    };
  }
  // Only while blocks are read. A restored wallet that is synced, failed or connecting is
  // explained like any other.
  if (isRestoring && isScanOrSync) {
    return {
      ...restoring,
      body: isShielded ? SyncDetailsMessages.restoringShieldedBody : SyncDetailsMessages.restoringBody,
    };
  }
  if (status instanceof FailedSyncStatus) {
    return { ...failed, body: failedBody(status) };
  }
  if (status instanceof SyncedSyncStatus) {
    return synced;
  }
  if (status instanceof ScanningSyncStatus) {
    return scanning;
  }
  // Replaces the title of `syncing`, which stays in use for the stages above.
  if (status instanceof SyncingSyncStatus) {
    return {
      ...syncing,
      title: SyncDetailsMessages.blockchainTitle,
      body: isShielded ? SyncDetailsMessages.blockchainShieldedBody : SyncDetailsMessages.blockchainBody,
    };
  }
  // Whatever is neither failed, synced, scanning nor syncing ends here; a status that is not known
  // above reads as not connected.
  return status instanceof ConnectingSyncStatus ? connecting : notConnected;
}

/**
 * This one and the next three have no body, because it depends on the case: whoever spreads them
 * has to add one.
 */
const restoring = { title: SyncDetailsMessages.restoringTitle, icon: RestoreIcon, mood: 'sync' } as const;
const syncing = { title: SyncDetailsMessages.syncingTitle, icon: CloudSyncIcon, mood: 'sync' } as const;
const failed = { title: SyncDetailsMessages.failedTitle, icon: ErrorCircleIcon, mood: 'failed' } as const;
/**
 * Looks like a failure, though the wallet itself may work: its figures can't be up to date with
 * such a node.
 */
const behind = { title: SyncDetailsMessages.behindTitle, icon: ErrorCircleIcon, mood: 'failed' } as const;
/**
 * From here on the explanations are complete and are returned as they are.
 */
const synced: SyncExplanation = {
  title: SyncDetailsMessages.syncedTitle,
  body: SyncDetailsMessages.syncedBody,
  icon: CheckCircleIcon,
  mood: 'done',
};
const scanning: SyncExplanation = {
  title: SyncDetailsMessages.scanningTitle,
  body: SyncDetailsMessages.scanningBody,
  icon: RadarIcon,
  mood: 'sync',
};
const connecting: SyncExplanation = {
  title: SyncDetailsMessages.connectingTitle,
  body: SyncDetailsMessages.connectingBody,
  icon: BroadcastIcon,
  mood: 'sync',
};
/**
 * The only one with the mood "idle": nothing goes on, but nothing has failed either.
 */
const notConnected: SyncExplanation = {
  title: SyncDetailsMessages.notConnectedTitle,
  body: SyncDetailsMessages.notConnectedBody,
  icon: CloudOffIcon,
  mood: 'idle',
};

/** Another node helps neither an engine that has ended nor the person who reads of it. */
function failedBody(status: FailedSyncStatus): string {
  const body =
    status instanceof EngineStoppedSyncStatus
      ? SyncDetailsMessages.engineStoppedBody
      : SyncDetailsMessages.failedBody;
  // A cause of nothing but spaces becomes empty and is left out, as is a missing one.
  const cause = status.lastError?.trim();
  // The blank line sets the cause, which is shown word for word, apart from the explanation.
  return cause ? `${body}\n\n${cause}` : body;
}
