/*
 * Draws the form for the phrase, the passphrase and, on some chains, the wallet's age. It keeps no
 * typed text: changes go up through onChanged as parts of the input, and the whole input comes
 * back as a prop. The button and the Enter key share one submit, which leads to onNext. The bloc's
 * state decides whether the fields are disabled and which error stands above the button.
 */
import { type KeyboardEvent, useEffect, useRef } from 'react';
import { Validators } from '#/core/address/validators';
import { CoinType } from '#/core/coins/coin_type';
import { endTyping } from '#/core/navigation/close_keyboard';
import { restoreHeightEstimatorFor } from '#/core/wallet_data/restore_height_estimator_for';
import { GlassButton } from '#/design_system/controls/glass_button';
import { TextArea } from '#/design_system/controls/text_area';
import { unlearnedText } from '#/design_system/controls/unlearned_text';
import { ProgressCircle } from '#/design_system/views/progress_circle';
import { AddWalletMessages } from '#/l10n/add_wallet_messages';
import { WalletMessages } from '#/l10n/wallet_messages';
import { InfoLine } from './info_line';
import { OnboardingStepHeader } from './onboarding_step_header';
import { PassphraseField } from './passphrase_field';
import { RestoreAgeFields } from './restore_age_fields';
import styles from './restore_form_step.module.css';
import type { RestoreInput } from './restore_input';
import type { RestoreWalletState } from './restore_wallet_state';

interface RestoreFormStepProps {
  readonly state: RestoreWalletState;
  readonly input: RestoreInput;
  readonly onChanged: (changes: Partial<RestoreInput>) => void;
  readonly onNext: () => void;
}

export function RestoreFormStep({ state, input, onChanged, onNext }: RestoreFormStepProps) {
  const { coin } = state;
  const isBusy = state.status === 'restoring';
  // Without an estimator for the chain there are no age fields; with one, it also sets the first
  // day that can be picked.
  const estimator = restoreHeightEstimatorFor(coin);
  const submit = () => {
    // Comes first, while the field is still there: onNext can replace this form with the PIN
    // steps.
    endTyping();
    onNext();
  };
  const onKeyDown = (event: KeyboardEvent) => {
    const field = event.target as HTMLElement;
    // The keys bubble up from whatever has the focus. Only inputs submit: in the text area Enter
    // starts a new line, and on the eye button it presses that button. An Enter that accepts a
    // suggestion of an input method is part of the typing.
    if (event.key === 'Enter' && field.matches('input:not([readonly])') && !event.nativeEvent.isComposing) {
      submit();
    }
  };
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: its fields take the keys.
    <div className={styles.form} onKeyDown={onKeyDown}>
      <OnboardingStepHeader title={AddWalletMessages.restoreTitle} subtitle={AddWalletMessages.restoreBody} />
      <TextArea
        {...unlearnedText}
        label={AddWalletMessages.phrase}
        hint={
          Validators.usesBip39Phrase(coin) ? AddWalletMessages.phraseHintBip39 : AddWalletMessages.phraseHint
        }
        fewestLines={3}
        mostLines={5}
        viewKey="restore_phrase"
        disabled={isBusy}
        value={input.phrase}
        onChange={({ target }) => onChanged({ phrase: target.value })}
      />
      <PassphraseField
        disabled={isBusy}
        value={input.passphrase}
        onChanged={(passphrase) => onChanged({ passphrase })}
      />
      {estimator && (
        <RestoreAgeFields
          firstDate={estimator.earliestCreationDate}
          disabled={isBusy}
          input={input}
          onChanged={onChanged}
        />
      )}
      {coin === CoinType.zcash && <InfoLine text={AddWalletMessages.zcashDerivation} />}
      <ErrorLine key={state.rejections} message={errorTextOf(state)} />
      <GlassButton
        label={isBusy ? AddWalletMessages.restoring : AddWalletMessages.restore}
        viewKey="restore_submit"
        expand
        icon={isBusy && <ProgressCircle size={20} thickness={2.2} color="#fff" />}
        // A disabled button would be too dim to read.
        onPressed={isBusy ? () => {} : submit}
      />
    </div>
  );
}

/**
 * The caller uses the count of rejections as the key. Each refusal thus mounts a new line and
 * scrolls to it, even if its message is the same as before.
 */
function ErrorLine({ message }: { message: string | null }) {
  const line = useRef<HTMLParagraphElement>(null);
  // The form can be longer than the screen, and this is at its end.
  useEffect(() => {
    line.current?.scrollIntoView({ block: 'center' });
  }, []);
  return (
    message !== null && (
      <p ref={line} className={styles.error} role="alert" data-key="restore_error">
        {message}
      </p>
    )
  );
}

/** A failure's own message could quote the phrase. */
function errorTextOf({ status, errorKind, errorMessage }: RestoreWalletState): string | null {
  // Refusals by the form's own checks pass through, such as the one that counts 23 words; null
  // leaves the line out.
  if (status !== 'failure') {
    return errorMessage;
  }
  return errorKind === 'serverDidNotAnswer'
    ? WalletMessages.serverDidNotAnswer
    : AddWalletMessages.restoreFailed;
}
