/*
 * Draws the opening page of the setup: a short text, three tips, a note on the limits and one
 * button that goes on. It is reached in the modes 'create' and 'turnOn', since 'changePin' begins
 * at the current PIN. Nothing is decided here, and both ways out are callbacks of the parent.
 */
import { ZareriCtaButton } from '#/design_system/controls/zareri_cta_button';
import { EyeOffIcon, LockIcon, WalletIcon } from '#/design_system/icons/icons';
import type { StepPosition } from '#/design_system/steps/step_bar';
import { StepFrame } from '#/design_system/steps/step_frame';
import styles from '#/design_system/steps/step_text.module.css';
import { SettingsSection } from '#/design_system/surfaces/settings_section';
import { DuressMessages } from '#/l10n/duress_messages';
import { DuressSetupMessages } from '#/l10n/duress_setup_messages';
import { DuressNote } from '../parts/duress_note';
import { DuressTip } from '../parts/duress_tip';

interface IntroStepProps {
  /** The decoys are there already. */
  readonly hasDecoys: boolean;
  readonly position: StepPosition;
  readonly onBack: () => void;
  readonly onStart: () => void;
}

/**
 * `hasDecoys` changes the label of the button and nothing else: with 'turnOn' the decoys exist, so
 * there is something to turn on rather than to set up.
 */
export function IntroStep({ hasDecoys, position, onBack, onStart }: IntroStepProps) {
  return (
    <StepFrame
      title={DuressMessages.duressMode}
      onBack={onBack}
      position={position}
      actions={
        <ZareriCtaButton
          label={hasDecoys ? DuressMessages.turnOn : DuressMessages.setUp}
          viewKey="duress_intro_cta"
          onPressed={onStart}
        />
      }
    >
      <p className={styles.text}>{DuressSetupMessages.intro}</p>
      <SettingsSection>
        <DuressTip icon={WalletIcon} title={DuressSetupMessages.opensDecoys} />
        <DuressTip icon={EyeOffIcon} title={DuressSetupMessages.hidesWallets} />
        <DuressTip icon={LockIcon} title={DuressSetupMessages.wayBack} />
      </SettingsSection>
      <DuressNote text={DuressSetupMessages.limits} />
    </StepFrame>
  );
}
