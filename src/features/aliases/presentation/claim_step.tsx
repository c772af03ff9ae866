/*
 * Lets the user type a name, shows how its check went and leads on when it can be had. Text goes
 * up through onInput and returns in state, from which the message, its tone and the button are
 * derived. The slow network notice is keyed by the input, so its wait starts again with another
 * name.
 */
import { KeepsText } from '#/design_system/controls/keeps_text';
import { CheckCircleIcon, ErrorCircleIcon } from '#/design_system/icons/icons';
import { AliasMessages } from '#/l10n/alias_messages';
import type { AliasState } from './alias_state';
import { AliasTextField } from './alias_text_field';
import styles from './claim_step.module.css';
import { Notice } from './notice';
import { PillButton } from './pill_button';
import { SlowNetworkNotice } from './slow_network_notice';
import stepStyles from './step.module.css';
import { StepHeading } from './step_heading';

/**
 * An @ and 25 letters, 26 characters in all. StepHeading gets the body with this handle as its
 * longest, so typing doesn't move the field.
 */
const longestHandle = `@${'n'.repeat(25)}`;

interface ClaimStepProps {
  readonly state: AliasState;
  readonly onInput: (text: string) => void;
  readonly onContinue: () => void;
}

/** The user types a name and learns at once whether it can be had. */
export function ClaimStep({ state, onInput, onContinue }: ClaimStepProps) {
  const { input, status, message, cost } = state;
  const isAvailable = status === 'available';
  // A check that failed is known by its message alone, so the comparison needs the same text that
  // the state was given.
  const isUnchecked = message === AliasMessages.checkFailed;
  // Sends the unchanged input once more, which makes the owner repeat the check.
  const checkAgain = () => onInput(input);
  const handle = `@${input || AliasMessages.nameHint}`;
  return (
    <form
      className={stepStyles.step}
      onSubmit={(event) => {
        // Without this the browser would submit the form itself and load the page anew.
        event.preventDefault();
        // Reached with Enter, as PillButton is no submit button. Status and cost aren't looked at
        // here.
        (isUnchecked ? checkAgain : onContinue)();
      }}
    >
      <StepHeading
        title={AliasMessages.claimTitle}
        body={AliasMessages.aliasClaimBody(handle)}
        longestBody={AliasMessages.aliasClaimBody(longestHandle)}
      />
      <KeepsText isFilled={input !== ''}>
        <AliasTextField value={input} status={status} onChanged={onInput} />
      </KeepsText>
      <div className={styles.notices}>
        <div role="status">
          {status === 'checking' && <SlowNetworkNotice key={input} />}
          {message && (
            <Notice
              icon={isAvailable ? CheckCircleIcon : ErrorCircleIcon}
              tone={isAvailable ? 'good' : 'error'}
              text={message}
            />
          )}
        </div>
        <p className="body-small">{AliasMessages.nameRule}</p>
      </div>
      <PillButton
        label={isUnchecked ? AliasMessages.tryAgain : AliasMessages.continue}
        viewKey="alias_continue_btn"
        onPressed={isUnchecked ? checkAgain : isAvailable && cost ? onContinue : undefined}
      />
    </form>
  );
}
