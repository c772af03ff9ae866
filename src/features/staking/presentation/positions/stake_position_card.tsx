/*
 * Shows one stake as a card: validator and amount above, status and a detail below, and at the end
 * a sign of what a tap leads to. The card decides nothing about the action itself; it reads the
 * position and leaves the tap to its parent.
 */
import type { StakePosition } from '#/core/wallet/staking_snapshot';
import { ChevronRightIcon } from '#/design_system/icons/icons';
import { AccentSurface } from '#/design_system/surfaces/accent_surface';
import { ProgressCircle } from '#/design_system/views/progress_circle';
import { StakingMessages } from '#/l10n/staking_messages';
import { canWithdraw } from '../../domain/stake_action_plan';
import { stakingAmountText, stakingEta, stakingStatusLabel } from '../staking_texts';
import styles from './stake_position_card.module.css';

interface StakePositionCardProps {
  readonly position: StakePosition;
  /** A change of it is being built or sent. */
  readonly isBusy: boolean;
  /** Left out where nothing can be done with it now. */
  readonly onTap?: () => void;
}

/**
 * At the end of the second line progress goes first. Otherwise a card that can be tapped shows the
 * word for withdrawing or a chevron, and one without `onTap` shows nothing.
 */
export function StakePositionCard({ position, isBusy, onTap }: StakePositionCardProps) {
  const { address, lamports, status, validatorName, voting } = position;
  const detail = detailOf(position);
  // Compared with false itself, so a validator whose voting isn't known brings no warning. Stakes
  // on their way out bring none either.
  const isIdle = voting === false && (status === 'starting' || status === 'active');
  return (
    <AccentSurface variant="card" padding="14px 16px" onTap={onTap} viewKey={`stake_position_${address}`}>
      <span className={styles.line}>
        <bdi className={styles.name}>{validatorName ?? StakingMessages.otherValidator}</bdi>
        <bdi className={styles.amount}>{stakingAmountText(lamports)}</bdi>
      </span>
      <span className={styles.line}>
        <span className={styles.state}>
          <span className={styles.chip} data-status={status}>
            {stakingStatusLabel(status)}
          </span>
          {detail && <span className={styles.detail}>{detail}</span>}
        </span>
        {isBusy ? (
          <ProgressCircle size={18} thickness={2} />
        ) : (
          onTap &&
          (canWithdraw(position) ? (
            <strong className={styles.withdraw}>{StakingMessages.withdraw}</strong>
          ) : (
            <ChevronRightIcon size={18} className={styles.chevron} />
          ))
        )}
      </span>
      {isIdle && <span className={styles.warning}>{StakingMessages.notVoting}</span>}
    </AccentSurface>
  );
}

/**
 * The detail beside the status, or null for none. Where the time left can't be told, starting and
 * unstaking stakes fall back to a sentence that speaks of the epoch.
 */
function detailOf({ status, endsAt, lastReward }: StakePosition): string | null {
  const eta = stakingEta(endsAt);
  switch (status) {
    case 'starting':
      return eta === null ? StakingMessages.startsWithEpoch : StakingMessages.stakingStartsIn(eta);
    case 'active':
      // A reward of zero counts as none, so "+0" is never shown.
      return lastReward ? StakingMessages.stakingLastReward(`+${stakingAmountText(lastReward)}`) : null;
    case 'unstaking':
      return eta === null ? StakingMessages.readyWithEpoch : StakingMessages.stakingReadyIn(eta);
    // The cases cover every status without a default, so the type check points here when a new one
    // is added.
    case 'withdrawable':
      return null;
  }
}
