import { useEffect, useState } from 'react';
import type { NodeConnectionState } from '#/core/session/node_connection';
import { FailedSyncStatus, SyncedSyncStatus, type SyncStatus } from '#/core/wallet/sync_status';
import { CheckIcon } from '#/design_system/icons/icons';
import { ProgressCircle } from '#/design_system/views/progress_circle';
import { Spoken } from '#/design_system/views/spoken';
import { HomeMessages } from '#/l10n/home_messages';
import { startTimer } from '#/toolkit/timers';
import { HeaderPill } from './header_pill';
import styles from './sync_chip.module.css';
import { type SyncProgress, syncProgressLabel } from './sync_progress_label';

export interface SyncChipProps extends SyncProgress {
  /** How the wallet gets on with its node; null while it still opens. */
  readonly connection: NodeConnectionState | null;
  readonly walletName: string | null;
  /** Shown rather than the name. */
  readonly aliasHandle: string | null;
  /** Shown with a spinner, whatever the wallet does. */
  readonly overrideLabel?: string;
  /** A wallet that is synced from the start says so too. */
  readonly startBusy?: boolean;
  readonly onTap?: () => void;
}

/** "done" is seen for a moment only, before the wallet's name takes its place. */
type Phase = 'name' | 'busy' | 'done' | 'failed';

const doneMs = 4_000;

/** Tells in one line what the wallet's sync does. */
export function SyncChip({ startBusy = false, ...chip }: SyncChipProps) {
  const { connection, overrideLabel, status } = chip;
  const phase = usePhase(status, startBusy);
  const isInTrouble = connection === 'unreachable' || connection === 'behind';
  // Also after a failure: who has heard of that wants to hear that it is over.
  const isSynced = status instanceof SyncedSyncStatus && !isInTrouble && overrideLabel === undefined;
  return (
    <>
      <Chip {...chip} phase={phase} />
      <Spoken text={isSynced ? HomeMessages.synced : ''} />
    </>
  );
}

interface ChipProps extends Omit<SyncChipProps, 'startBusy'> {
  readonly phase: Phase;
}

function Chip({ connection, overrideLabel, phase, onTap, ...sync }: ChipProps) {
  const name = sync.aliasHandle?.trim() || sync.walletName?.trim();
  const pill = { room: name, onTap, hint: HomeMessages.syncChipHint, viewKey: 'home_sync_chip' };
  if (overrideLabel !== undefined) {
    return <HeaderPill {...pill} sign={spinner} text={overrideLabel} />;
  }
  if (connection === 'unreachable' || phase === 'failed') {
    return <HeaderPill {...pill} sign={warning} text={HomeMessages.syncFailed} />;
  }
  if (connection === 'behind') {
    return <HeaderPill {...pill} sign={warning} text={HomeMessages.nodeBehind} />;
  }
  if (phase === 'busy') {
    return <HeaderPill {...pill} sign={spinner} text={syncProgressLabel(sync)} />;
  }
  if (phase === 'done') {
    return <HeaderPill {...pill} sign={tick} text={HomeMessages.synced} />;
  }
  return name ? <HeaderPill {...pill} text={name} /> : null;
}

const spinner = <ProgressCircle size={13} thickness={2} color="#fff" />;
const tick = (
  <span className={styles.tick}>
    <CheckIcon size={9} strokeWidth={4} />
  </span>
);

const warning = <span className={styles.warning}>!</span>;

/** Another height or share is no other phase; only another kind of status is. */
function usePhase(status: SyncStatus, startBusy: boolean): Phase {
  const [{ kind, phase }, setCurrent] = useState(() => ({
    kind: status.constructor,
    phase: phaseAfter(startBusy ? 'busy' : 'name', status),
  }));
  if (kind !== status.constructor) {
    setCurrent({ kind: status.constructor, phase: phaseAfter(phase, status) });
  }
  useEffect(() => {
    if (phase === 'done') {
      return startTimer(doneMs, () =>
        setCurrent((current) => (current.phase === 'done' ? { ...current, phase: 'name' } : current)),
      );
    }
  }, [phase]);
  return phase;
}

function phaseAfter(phase: Phase, status: SyncStatus): Phase {
  if (status instanceof SyncedSyncStatus) {
    return phase === 'busy' ? 'done' : 'name';
  }
  return status instanceof FailedSyncStatus ? 'failed' : 'busy';
}
