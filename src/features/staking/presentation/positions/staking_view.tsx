/*
 * Draws the staking screen from a StakingState and passes taps on through callbacks, keeping no
 * state of its own. The total, the failure message and the list each follow from whether the
 * stakes are known and how the last refresh went, so the empty card appears only once the stakes
 * are known.
 */
import type { StakePosition } from '#/core/wallet/staking_snapshot';
import { guardTaps } from '#/design_system/controls/guard_taps';
import { SavingsIcon } from '#/design_system/icons/icons';
import { SendCtaBar } from '#/design_system/payment/send_cta_bar';
import { SendStep } from '#/design_system/payment/send_step';
import { AccentFieldLabel } from '#/design_system/surfaces/accent_field_label';
import { AccentSurface } from '#/design_system/surfaces/accent_surface';
import { IconBadge } from '#/design_system/surfaces/icon_badge';
import { PushScreenHeader } from '#/design_system/surfaces/push_screen_header';
import { ZareriBackground } from '#/design_system/surfaces/zareri_background';
import { ProgressCircle } from '#/design_system/views/progress_circle';
import { StakingMessages } from '#/l10n/staking_messages';
import { sessionStakingAsset } from '../../domain/session_staking_asset';
import { canWithdraw } from '../../domain/stake_action_plan';
import { StakingFigure } from '../staking_figure';
import { StakePositionCard } from './stake_position_card';
import type { StakingState } from './staking_state';
import styles from './staking_view.module.css';

interface StakingViewProps {
  readonly state: StakingState;
  /**
   * Returns a promise, unlike the other callbacks, so that the end of a refresh can be awaited.
   * The cubit's refresh() also resolves when the network fails, and reports that through
   * refreshFailed.
   */
  readonly onRefresh: () => Promise<void>;
  readonly onPrepare: (position: StakePosition) => void;
  readonly onStake: () => void;
  readonly onBack: () => void;
}

/** What is staked, and what can be done with each stake. */
export function StakingView({ state, onRefresh, onPrepare, onStake, onBack }: StakingViewProps) {
  // Stakes once known stay on screen when a later refresh fails, with the total and the message
  // together. With nothing known, a failure hides the total; while the first answer is awaited it
  // reads 0.
  const { areStakesKnown, refreshFailed, snapshot, usdPrice } = state;
  return (
    <ZareriBackground>
      <SendStep
        header={<PushScreenHeader title={StakingMessages.staking} onBack={onBack} />}
        bar={
          <SendCtaBar
            label={StakingMessages.stakingStakeCta(sessionStakingAsset().ticker)}
            onPressed={onStake}
            viewKey="staking_stake_cta"
          />
        }
        onRefresh={onRefresh}
      >
        {/* An answer of the network can put another stake below the finger. */}
        <div ref={guardTaps} className={styles.content}>
          {/* Nobody who has stakes shall read that there are none, only because no node answers. */}
          {(areStakesKnown || !refreshFailed) && (
            <StakingFigure
              label={<AccentFieldLabel text={StakingMessages.staked} />}
              amount={snapshot?.staked ?? 0n}
              usdPrice={usdPrice}
              viewKey="staking_total"
            />
          )}
          {refreshFailed && (
            <p className={styles.failure} role="status" data-key="staking_refresh_failed">
              {StakingMessages.refreshFailed}
            </p>
          )}
          <Positions state={state} onPrepare={onPrepare} />
        </div>
      </SendStep>
    </ZareriBackground>
  );
}

function Positions({ state, onPrepare }: Pick<StakingViewProps, 'state' | 'onPrepare'>) {
  const { areStakesKnown, busyPosition, refreshFailed, refreshing, snapshot } = state;
  // A snapshot may exist and still tell nothing: with readAt null and no positions, areStakesKnown
  // is false. The null check adds no case of its own but narrows the type for the code below.
  if (!snapshot || !areStakesKnown) {
    // The circle also shows before the first refresh begins, when both flags are false. After a
    // failure nothing is drawn here until the next refresh starts; refreshFailed is then still
    // true, but `refreshing` brings the circle back.
    return (refreshing || !refreshFailed) && <Loading />;
  }
  // An empty list gets this far only with readAt set, because the check above catches the others.
  // Swapping the two checks would show the empty card before the network has answered.
  if (snapshot.positions.length === 0) {
    return <Empty />;
  }
  // At most one address is busy, the one being built or sent. A position that can be neither
  // unstaked nor withdrawn gets no onTap, and this matters: prepare() does not check canUnstake
  // and would build an unstake for it.
  return (
    <section className={styles.positions}>
      <h2>
        <AccentFieldLabel text={StakingMessages.yourStakes} />
      </h2>
      {snapshot.positions.map((position) => (
        <StakePositionCard
          key={position.address}
          position={position}
          isBusy={busyPosition === position.address}
          onTap={position.canUnstake || canWithdraw(position) ? () => onPrepare(position) : undefined}
        />
      ))}
    </section>
  );
}

function Loading() {
  return (
    <div className={styles.loading}>
      <ProgressCircle />
    </div>
  );
}

function Empty() {
  return (
    <AccentSurface variant="card" padding="24px 20px">
      <div className={styles.empty}>
        <IconBadge icon={SavingsIcon} />
        <h2 className={styles.emptyTitle}>{StakingMessages.emptyTitle}</h2>
        <p className={styles.emptyBody}>{StakingMessages.stakingEmptyBody(sessionStakingAsset().ticker)}</p>
      </div>
    </AccentSurface>
  );
}
