/*
 * Lays out the key material in a fixed order, from the phrase through passphrase, derivation and
 * height to the view and spend keys. A section is drawn only if the wallet has its value. Secrets
 * are handed over with a mask and a toggle, public values without. The step itself stores nothing:
 * it asks the state what is revealed and passes each toggle up.
 */
import { EyeIcon } from '#/design_system/icons/icons';
import { SeedViewMessages as messages } from '#/l10n/seed_view_messages';
import { KeySection } from './key_section';
import { NoteCard } from './note_card';
import styles from './revealed_step.module.css';
import { SeedSection } from './seed_section';
import { Step } from './step';
import type { SecretField, ViewSeedState } from './view_seed_state';
import { WarningBanner } from './warning_banner';

interface RevealedStepProps {
  readonly state: ViewSeedState;
  /**
   * Gets the one field whose eye was pressed, so each secret is shown or masked by itself.
   */
  readonly onToggle: (field: SecretField) => void;
  /**
   * Handed to the phrase section only: copying a passphrase or a key doesn't call it.
   */
  readonly onPhraseCopied: () => void;
}

/** All that the wallet is made of, each secret masked until it is wanted. */
export function RevealedStep({ state, onToggle, onPhraseCopied }: RevealedStepProps) {
  // Passphrase and keys are tested for being truthy, so an empty one is left out like a null one.
  // Derivation and height are compared with null, so a restore height of 0 still gets its section
  // and shows as "0".
  const { material, seedWords } = state;
  // Builds the secret prop of a KeySection. If only 'secretViewKey' is revealed, the view key gets
  // isMasked false while passphrase and spend key get true. A section given no such prop shows its
  // value openly, so a new secret has to go through here.
  const secret = (field: SecretField) => ({ field, isMasked: !state.isRevealed(field), onToggle });
  // Changes only the title and description of the view key's section. The value still comes from
  // secretViewKey and is masked under that field.
  const isFullViewingKey = material.viewKeyKind === 'unifiedFullViewingKey';
  return (
    <Step title={messages.revealedTitle}>
      <WarningBanner text={messages.revealedWarning} />
      {seedWords.length > 0 && (
        <SeedSection
          words={seedWords}
          isMasked={!state.isRevealed('seed')}
          onToggle={onToggle}
          onCopied={onPhraseCopied}
        />
      )}
      {material.passphrase && (
        <KeySection
          title={messages.passphraseTitle}
          description={messages.passphraseBody}
          value={material.passphrase}
          secret={secret('passphrase')}
        />
      )}
      {material.derivation !== null && (
        <KeySection
          title={messages.derivationTitle}
          description={messages.derivationBody}
          value={material.derivation}
        />
      )}
      {material.restoreHeight !== null && (
        <KeySection
          title={messages.heightTitle}
          description={messages.heightBody}
          value={`${material.restoreHeight}`}
        />
      )}
      {material.secretViewKey && (
        <KeySection
          title={isFullViewingKey ? messages.fullViewingKeyTitle : messages.secretViewKeyTitle}
          description={isFullViewingKey ? messages.fullViewingKeyBody : messages.secretViewKeyBody}
          value={material.secretViewKey}
          secret={secret('secretViewKey')}
        />
      )}
      {material.publicViewKey && (
        <KeySection
          title={messages.publicViewKeyTitle}
          description={messages.publicViewKeyBody}
          value={material.publicViewKey}
        />
      )}
      {material.isWatchOnly && (
        <div className={styles.note}>
          <NoteCard icon={EyeIcon} text={messages.watchOnly} />
        </div>
      )}
      {material.secretSpendKey && (
        <KeySection
          title={messages.secretSpendKeyTitle}
          description={messages.secretSpendKeyBody}
          value={material.secretSpendKey}
          secret={secret('secretSpendKey')}
        />
      )}
      {material.publicSpendKey && (
        <KeySection
          title={messages.publicSpendKeyTitle}
          description={messages.publicSpendKeyBody}
          value={material.publicSpendKey}
        />
      )}
    </Step>
  );
}
