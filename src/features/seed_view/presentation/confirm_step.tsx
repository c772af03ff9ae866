/*
 * Draws the warning, the checkbox and the button that stand before a reveal; the parent keeps the
 * state. The button has a handler only once the box is ticked and while no reveal is running, so
 * ticking alone reveals nothing.
 */
import { CheckBox } from '#/design_system/controls/check_box';
import { GlassButton } from '#/design_system/controls/glass_button';
import { SeedViewMessages } from '#/l10n/seed_view_messages';
import styles from './confirm_step.module.css';
import { Step } from './step';
import { WarningBanner } from './warning_banner';

interface ConfirmStepProps {
  readonly isConfirmed: boolean;
  /**
   * While true, box and button both lose their handlers: the consent can't be taken back midway
   * and no second reveal can start.
   */
  readonly isRevealing: boolean;
  /**
   * Null draws nothing. A message appears as an alert, which screen readers announce, and the
   * button can be pressed again once isRevealing is false.
   */
  readonly errorMessage: string | null;
  readonly onConfirm: (isConfirmed: boolean) => void;
  readonly onReveal: () => void;
}

/** Nothing is revealed before the risk is acknowledged. */
export function ConfirmStep(props: ConfirmStepProps) {
  const { isConfirmed, isRevealing, errorMessage, onConfirm, onReveal } = props;
  return (
    <Step title={SeedViewMessages.riskTitle}>
      <WarningBanner text={SeedViewMessages.riskWarning} />
      <label className={styles.risk}>
        <CheckBox
          isChecked={isConfirmed}
          viewKey="seed_view_confirm"
          onChanged={isRevealing ? undefined : onConfirm}
        />
        <span className={styles.text}>{SeedViewMessages.riskUnderstood}</span>
      </label>
      {errorMessage !== null && (
        <p className={styles.error} role="alert">
          {errorMessage}
        </p>
      )}
      <GlassButton
        label={isRevealing ? SeedViewMessages.revealing : SeedViewMessages.reveal}
        expand
        viewKey="seed_view_reveal"
        onPressed={isConfirmed && !isRevealing ? onReveal : undefined}
      />
    </Step>
  );
}
