/*
 * Lays out the sync sheet from its props alone and keeps no state. The status, coin and connection
 * go through explainSync, whose mood also sets the colour of the badge and the steps. One progress
 * value serves both the bar and the rows, so the two agree. The connection decides what else
 * appears: an unreachable node hides the steps and the note on funds, and that or a node that lags
 * behind brings the button for another one.
 */
import type { CoinType } from '#/core/coins/coin_type';
import type { DaemonNode } from '#/core/nodes/daemon_node';
import type { NodeConnection } from '#/core/session/node_connection';
import { ScanningSyncStatus, SyncingSyncStatus } from '#/core/wallet/sync_status';
import { GlassButton } from '#/design_system/controls/glass_button';
import { IconBadge } from '#/design_system/surfaces/icon_badge';
import { ProgressBar } from '#/design_system/views/progress_bar';
import { Spoken } from '#/design_system/views/spoken';
import { HomeMessages } from '#/l10n/home_messages';
import { SyncDetailsMessages } from '#/l10n/sync_details_messages';
import { ViewMessages } from '#/l10n/view_messages';
import { isSyncUnderWay } from '../../domain/is_sync_under_way';
import sheet from '../sheet.module.css';
import { SheetRow } from '../sheet_row';
import { explainSync, type SyncMood } from './explain_sync';
import { syncDetailRows } from './sync_detail_rows';
import styles from './sync_details_view.module.css';
import type { SyncFigures } from './sync_figures';
import { SyncSteps } from './sync_steps';

interface SyncDetailsViewProps {
  readonly sync: SyncFigures;
  /** The wallet reads its history for the first time since it was restored. */
  readonly isRestoring: boolean;
  /**
   * Null or blank leaves the line with the name out.
   */
  readonly walletName: string | null;
  readonly connection: NodeConnection;
  /** By the user. The wallet may have left it for a while. */
  readonly chosenNode: DaemonNode | null;
  /** Another node is being looked for. */
  readonly isSwitching: boolean;
  /**
   * Not passed to the button while a switch is running, which keeps a second press from starting
   * another.
   */
  readonly onSwitchNode: () => void;
  /** Left out while the wallet's engine runs. */
  readonly onReopen?: () => void;
  readonly onClose: () => void;
}

/** Answers what the wallet does right now, and what to do if that is nothing. */
export function SyncDetailsView({
  sync,
  isRestoring,
  walletName,
  connection,
  chosenNode,
  isSwitching,
  onSwitchNode,
  onReopen,
  onClose,
}: SyncDetailsViewProps) {
  const { coin, syncStatus: status, syncDisplayProgress } = sync;
  // This outranks the status: a sync may still count as under way although its node no longer
  // answers.
  const isUnreachable = connection.state === 'unreachable';
  const { title, body, icon, mood } = explainSync(status, coin, { isRestoring, connection });
  const color = colorOf(mood, coin);
  // A name of spaces only becomes an empty string, which counts as false below and draws nothing.
  const name = walletName?.trim();

  // These two kinds of status get a bar even before there is anything to measure. Any other gets
  // one only when the home supplies a progress for display, as a finished wallet may to keep its
  // full bar.
  const isCounted = status instanceof SyncingSyncStatus || status instanceof ScanningSyncStatus;
  const showsProgress = isCounted || syncDisplayProgress !== null;
  const progress = syncDisplayProgress ?? status.progress;
  // Zero is treated as unknown. A scan at 0 still draws the bar, but with null for its value, and
  // the progress row is dropped instead of reading 0%.
  const known = showsProgress && progress > 0 ? progress : null;
  return (
    <>
      <IconBadge icon={icon} color={color} />
      {name && <bdi className={styles.name}>{name}</bdi>}
      <h2 className={sheet.title} data-key="sync_details_title">
        {title}
      </h2>
      {status.detail && !isUnreachable && <SyncSteps stage={status.detail.stage} color={color} />}
      <p className={sheet.body}>{body}</p>
      {showsProgress && (
        <div className={styles.progress}>
          <ProgressBar value={known} label={title} />
        </div>
      )}
      <dl className={sheet.rows}>
        {syncDetailRows(sync, { progress: known, isRestoring, connection, chosenNode }).map((row) => (
          <SheetRow key={row.label} {...row} />
        ))}
      </dl>
      {isSyncUnderWay(status) && !isUnreachable && (
        <p className={styles.note}>{SyncDetailsMessages.fundsAreSafe}</p>
      )}
      <div className={sheet.actions}>
        {(isUnreachable || connection.state === 'behind') && (
          <GlassButton
            label={isSwitching ? SyncDetailsMessages.switching : SyncDetailsMessages.tryAnotherNode}
            expand
            onPressed={isSwitching ? undefined : onSwitchNode}
            viewKey="sync_details_switch_node"
          />
        )}
        <Spoken text={isSwitching ? SyncDetailsMessages.switching : ''} />
        {onReopen && (
          <GlassButton label={ViewMessages.retry} expand onPressed={onReopen} viewKey="sync_details_reopen" />
        )}
        <GlassButton
          label={HomeMessages.gotIt}
          variant="secondary"
          expand
          onPressed={onClose}
          viewKey="sync_details_close"
        />
      </div>
    </>
  );
}

/** The others keep the blue that the sheet was drawn in. */
const coinsInTheirAccent = ['monero', 'bitcoin', 'zcash', 'tron', 'bitcoinCash'];

/**
 * There is no default case on purpose of the return type: a mood added later without a colour here
 * fails to compile under strict checks.
 */
function colorOf(mood: SyncMood, coin: CoinType): string {
  switch (mood) {
    case 'sync':
      // The list is matched against the coin's name as plain text, so a coin that is renamed or
      // missing there falls back to the fixed blue without an error.
      return coinsInTheirAccent.includes(coin.name) ? 'var(--accent-primary)' : '#2e5bff';
    case 'done':
      return 'var(--success)';
    case 'failed':
      return 'var(--error)';
    case 'idle':
      return 'var(--text-quiet)';
  }
}
