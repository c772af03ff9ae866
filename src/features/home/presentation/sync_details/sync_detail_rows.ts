/*
 * Turns the sync figures and the node connection into the labelled rows of the sync sheet. Every
 * possible row is built in display order, with null as the value where a figure is unknown or
 * would mislead, and one filter at the end drops those. The small helpers each decide on one
 * figure. Much depends on whether the status carries a detail: with one, the current step decides
 * which figures make sense; without one, the plain block heights do.
 */
import type { DaemonNode } from '#/core/nodes/daemon_node';
import type { NodeConnection } from '#/core/session/node_connection';
import { SyncingSyncStatus, type SyncStage, type SyncStatus } from '#/core/wallet/sync_status';
import { SyncDetailsMessages } from '#/l10n/sync_details_messages';
import { isSyncUnderWay } from '../../domain/is_sync_under_way';
import { syncEtaText } from '../header/sync_eta_text';
import { offlineWhen } from '../offline/offline_when';
import { elapsedText } from './elapsed_text';
import { groupedNumber } from './grouped_number';
import { percentText } from './percent_text';
import type { SyncFigures } from './sync_figures';

export interface SyncDetailRow {
  readonly label: string;
  readonly value: string;
  /**
   * A second piece of text for the row; here it holds the address of a node whose label says
   * something else.
   */
  readonly detail?: string;
}

interface RowOptions {
  /** From 0 to 1; null when nobody knows. */
  readonly progress: number | null;
  readonly isRestoring: boolean;
  readonly connection: NodeConnection;
  /** By the user. The wallet may have left it for a while. */
  readonly chosenNode: DaemonNode | null;
}

/**
 * The steps in which a block speed means something. In any other step the speed row is hidden,
 * even if a speed is known.
 */
const scanStages: readonly SyncStage[] = ['waitingForBlocks', 'gettingBlocks', 'checkingBlocks'];

/** The figures below the explanation: those that are known and mean something now. */
export function syncDetailRows(
  sync: SyncFigures,
  { progress, isRestoring, connection, chosenNode }: RowOptions,
): readonly SyncDetailRow[] {
  const { coin, syncStatus: status } = sync;
  const { node, since, state } = connection;
  // An unreachable node swaps the running clock for the time since when it has been out of reach.
  const isUnreachable = state === 'unreachable';
  // The order here is the order on screen. A new row needs null, not an empty string, to stay
  // hidden.
  const rows: readonly (Omit<SyncDetailRow, 'value'> & { readonly value: string | null })[] = [
    { label: SyncDetailsMessages.progress, value: progress === null ? null : percentText(progress, status) },
    { label: SyncDetailsMessages.blocks, value: blocksText(status) },
    { label: SyncDetailsMessages.blocksRemaining, value: blocksRemainingText(status) },
    { label: SyncDetailsMessages.speed, value: speedText(sync) },
    { label: SyncDetailsMessages.downloadSpeed, value: downloadText(status) },
    {
      label: isRestoring ? SyncDetailsMessages.roughTimeRemaining : SyncDetailsMessages.timeRemaining,
      value: status.detail?.stage === 'updatingBalance' ? null : syncEtaText(sync.syncEta),
    },
    { label: SyncDetailsMessages.elapsed, value: isUnreachable ? null : elapsedSyncText(sync) },
    { label: SyncDetailsMessages.network, value: coin.displayName },
    { label: SyncDetailsMessages.node, ...namesOf(node) },
    {
      label: SyncDetailsMessages.chosenNode,
      ...(chosenNode && chosenNode.address !== node.address ? namesOf(chosenNode) : { value: null }),
    },
    { label: SyncDetailsMessages.unreachableSince, value: isUnreachable ? offlineWhen(since) : null },
  ];
  // The type predicate tells TypeScript that the null values are gone.
  return rows.filter((row): row is SyncDetailRow => row.value !== null);
}

/** Nodes that the user has added are called by their address. */
function namesOf({ address, label }: DaemonNode): Pick<SyncDetailRow, 'value' | 'detail'> {
  return { value: label, detail: address === label ? undefined : address };
}

function blocksText(status: SyncStatus): string | null {
  // Both heights are shown only for a sync without steps, and only once the target is above zero.
  return status instanceof SyncingSyncStatus && !status.detail && status.target > 0
    ? SyncDetailsMessages.syncDetailsBlocksValue(groupedNumber(status.current), groupedNumber(status.target))
    : null;
}

function blocksRemainingText(status: SyncStatus): string | null {
  const remaining = blocksRemaining(status);
  // A wallet level with its target, or ahead of it, gives zero or less and gets no row.
  return remaining > 0 ? groupedNumber(remaining) : null;
}

function blocksRemaining(status: SyncStatus): number {
  const { detail } = status;
  if (detail) {
    // With steps, only the checking of blocks has a remainder, taken from the heights of the
    // detail: 1,600 less 100 gives 1,500. The outer current and target are ignored then.
    return detail.stage === 'checkingBlocks' ? detail.daemonHeight - detail.walletHeight : 0;
  }
  return status instanceof SyncingSyncStatus ? status.target - status.current : 0;
}

/**
 * A measured speed is shown in a scan step or where there are no steps at all. Without one, a scan
 * step says that it is measuring, and a plain sync says nothing.
 */
function speedText({ syncStatus: { detail }, syncBlocksPerSec: speed }: SyncFigures): string | null {
  const isScanStage = detail !== null && scanStages.includes(detail.stage);
  if (detail && !isScanStage) {
    return null;
  }
  if (speed !== null && speed > 0) {
    // 87.4 reads 87, while 5.25 keeps a decimal.
    return SyncDetailsMessages.syncDetailsSpeedValue(speed.toFixed(speed >= 10 ? 0 : 1));
  }
  return isScanStage ? SyncDetailsMessages.measuring : null;
}

function downloadText({ detail }: SyncStatus): string | null {
  if (detail?.stage !== 'gettingBlocks' || detail.downloadSpeed <= 0) {
    return null;
  }
  const { downloadSpeed: speed } = detail;
  // The unit is chosen after rounding, so 999,600 reads 1.0 MB and not 1000 KB. A trickle of 400
  // bytes rounds to 0 and is lifted to 1, since something is arriving.
  const kilobytes = Math.round(speed / 1000);
  return kilobytes > 999
    ? SyncDetailsMessages.syncDetailsDownloadMbValue((speed / 1e6).toFixed(1))
    : SyncDetailsMessages.syncDetailsDownloadKbValue(`${Math.max(kilobytes, 1)}`);
}

function elapsedSyncText({ syncStatus, syncElapsed }: SyncFigures): string | null {
  return syncElapsed !== null && isSyncUnderWay(syncStatus) ? elapsedText(syncElapsed) : null;
}
