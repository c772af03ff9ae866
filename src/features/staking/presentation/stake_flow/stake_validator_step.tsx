/*
 * Lists the validators to choose from, or shows in their place a spinner, a failure or a note that
 * there are none. Picking a card calls `pick`, which stores the validator and moves the flow to
 * the amount. Retrying calls `loadValidators`, whose outcome comes back through the state.
 */
import { trimmedDecimal } from '#/core/money/trimmed_decimal';
import type { StakeValidator } from '#/core/wallet/staking_snapshot';
import { takeFocus } from '#/design_system/controls/take_focus';
import { ChevronRightIcon } from '#/design_system/icons/icons';
import { SendStep } from '#/design_system/payment/send_step';
import { AccentSurface } from '#/design_system/surfaces/accent_surface';
import { PushScreenHeader } from '#/design_system/surfaces/push_screen_header';
import { ProgressCircle } from '#/design_system/views/progress_circle';
import { StakingMessages } from '#/l10n/staking_messages';
import { ViewMessages } from '#/l10n/view_messages';
import type { StakeStepProps } from './stake_step_props';
import styles from './stake_validator_step.module.css';

export function StakeValidatorStep({ state, flow, onBack }: StakeStepProps) {
  // The failure is tested first, because a failed first load leaves `validators` null and would
  // otherwise look like loading without end. A retry clears the flag at once, so the spinner
  // returns while the list is still null.
  const { validators, validatorsFailed } = state;
  // The promise can be dropped, since `loadValidators` catches a failed request and reports it as
  // `validatorsFailed`.
  const reload = () => void flow.loadValidators();
  return (
    <SendStep header={<PushScreenHeader title={StakingMessages.chooseValidator} onBack={onBack} />}>
      {validatorsFailed ? (
        <Message text={StakingMessages.validatorsFailed} onRetry={reload} />
      ) : !validators ? (
        <div className={styles.loading}>
          <ProgressCircle />
        </div>
      ) : validators.length === 0 ? (
        <Message text={StakingMessages.noValidators} onRetry={reload} />
      ) : (
        <div className={styles.validators}>
          {validators.map((validator, index) => (
            <ValidatorCard
              key={validator.vote}
              validator={validator}
              isLast={validator === state.validator}
              viewKey={`stake_validator_${index}`}
              onTap={() => flow.pick(validator)}
            />
          ))}
        </div>
      )}
    </SendStep>
  );
}

interface ValidatorCardProps {
  /**
   * This is decided by object identity, so it holds while the list still contains the very object
   * that was picked.
   */
  readonly validator: StakeValidator;
  /** Who comes back from it goes on there. */
  readonly isLast: boolean;
  /**
   * Built from the position in the list, whereas the React key is the validator's `vote`.
   */
  readonly viewKey: string;
  readonly onTap: () => void;
}

/**
 * Only the card picked before gets the `takeFocus` ref, so after a step back the focus returns to
 * it. A commission of 0 is still shown, as only null leaves the line out. The name sits in a
 * `bdi`, so its writing direction can't disturb the text around it.
 */
function ValidatorCard({ validator: { commission, name }, isLast, viewKey, onTap }: ValidatorCardProps) {
  return (
    <AccentSurface
      ref={isLast ? takeFocus : undefined}
      variant="card"
      padding="14px 16px"
      onTap={onTap}
      viewKey={viewKey}
    >
      <span className={styles.validator}>
        <span className={styles.texts}>
          <bdi className={styles.name}>{name}</bdi>
          {commission !== null && (
            <span className={styles.commission}>
              {StakingMessages.stakingCommission(trimmedDecimal(2, commission))}
            </span>
          )}
        </span>
        <ChevronRightIcon size={18} className={styles.chevron} />
      </span>
    </AccentSurface>
  );
}

/**
 * Serves both the failed load and the empty list, which differ only in their text.
 */
function Message({ text, onRetry }: { text: string; onRetry: () => void }) {
  return (
    <div className={styles.message}>
      <p>{text}</p>
      <button type="button" className="text-button" data-ripple onClick={onRetry}>
        {ViewMessages.retry}
      </button>
    </div>
  );
}
