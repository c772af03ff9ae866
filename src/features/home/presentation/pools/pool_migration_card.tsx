/*
 * Shows how far the move to the newer pool has come and offers the next step. The card holds no
 * state: progress, notes left and whether a step runs come from outside, and a tap only calls
 * `onStep`. While busy, the button has no handler.
 */
import type { PoolMigrationStatus } from '#/core/wallet/pool_migration';
import { GlassButton } from '#/design_system/controls/glass_button';
import { LayersIcon } from '#/design_system/icons/icons';
import { NoticeCard } from '#/design_system/surfaces/notice_card';
import { ProgressBar } from '#/design_system/views/progress_bar';
import { Spoken } from '#/design_system/views/spoken';
import { PoolMessages } from '#/l10n/pool_messages';

interface PoolMigrationCardProps {
  /**
   * `progress` is a share from 0 to 1, not a percentage.
   */
  readonly status: PoolMigrationStatus;
  /** A shield or migration step runs. */
  readonly busy: boolean;
  /**
   * Runs a single step; the next one needs another tap.
   */
  readonly onStep: () => void;
}

/** Moves shielded funds to the newer pool, one transaction at a time. */
export function PoolMigrationCard({ status, busy, onStep }: PoolMigrationCardProps) {
  // Kept within 0 and 1 for both the bar and the figure: 1.2 becomes 1 and reads as 100. The
  // figure is rounded down, so 0.999 reads as 99 and 100 appears only at the very end.
  const progress = Math.min(Math.max(status.progress, 0), 1);
  return (
    <NoticeCard
      icon={LayersIcon}
      title={PoolMessages.migrationCardTitle}
      figure={{
        text: PoolMessages.migrationCardProgress(Math.floor(progress * 100)),
        viewKey: 'home_migration_progress',
      }}
      body={PoolMessages.migrationCardBody(status.notesLeft)}
      viewKey="home_migration_card"
    >
      <ProgressBar value={progress} label={PoolMessages.migrationCardTitle} />
      <GlassButton
        label={busy ? PoolMessages.migrationRunning : PoolMessages.migrationRunStep}
        expand
        onPressed={busy ? undefined : onStep}
        viewKey="home_migration_step"
      />
      <Spoken text={busy ? PoolMessages.migrationRunning : ''} />
    </NoticeCard>
  );
}
