/*
 * Shows the alias, the address it will link to and its cost, and lets the user go back or
 * register. It holds no state of the claim: an error comes in as the message and is announced as
 * an alert above the note, while both buttons hand the decision to the caller.
 */
import { ErrorCircleIcon, InfoIcon } from '#/design_system/icons/icons';
import { useUnreadButtons } from '#/design_system/payment/use_unread_taps';
import { AliasMessages } from '#/l10n/alias_messages';
import { KitMessages } from '#/l10n/kit_messages';
import type { AliasState } from './alias_state';
import styles from './confirm_step.module.css';
import { Notice } from './notice';
import { PillButton } from './pill_button';
import { RegistrationDetails } from './registration_details';
import stepStyles from './step.module.css';
import { StepHeading } from './step_heading';

interface ConfirmStepProps {
  readonly state: AliasState;
  readonly address: string;
  readonly onBack: () => void;
  readonly onRegister: () => void;
}

/** What the user pays, and for what, before it is paid. */
export function ConfirmStep({ state, address, onBack, onRegister }: ConfirmStepProps) {
  // The cost may be null, and RegistrationDetails then shows a dash for each amount. The message
  // is taken for an error whenever there is one.
  const { input, cost, message } = state;
  // Spread on the element around the buttons, so it covers going back as well as registering.
  const unread = useUnreadButtons();
  return (
    <div className={stepStyles.step}>
      <StepHeading title={AliasMessages.confirmTitle} body={AliasMessages.confirmBody} />
      <RegistrationDetails alias={input} address={address} cost={cost} />
      {message && (
        <div role="alert">
          <Notice icon={ErrorCircleIcon} tone="error" text={message} />
        </div>
      )}
      <div className={styles.information}>
        <Notice icon={InfoIcon} text={AliasMessages.confirmNote} />
      </div>
      <div className={styles.buttons} {...unread}>
        <PillButton label={KitMessages.back} variant="outlined" viewKey="alias_back" onPressed={onBack} />
        <PillButton
          label={AliasMessages.aliasRegisterCta(input)}
          viewKey="alias_register"
          onPressed={onRegister}
        />
      </div>
    </div>
  );
}
