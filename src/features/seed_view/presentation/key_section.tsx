/*
 * Draws one value of a wallet with a copy button and, if it is a secret, an eye to mask or show
 * it. Whether a secret prop is given decides everything that sets the two apart: the masking, the
 * eye and the way the value is copied.
 */
import { CopyIcon } from '#/design_system/icons/icons';
import { GlassCard } from '#/design_system/surfaces/glass_card';
import { KitMessages } from '#/l10n/kit_messages';
import { SeedViewMessages } from '#/l10n/seed_view_messages';
import { copyValue } from './copy_value';
import styles from './key_section.module.css';
import { MaskToggle } from './mask_toggle';
import { maskedPassphrase, maskKey } from './mask_value';
import { Section } from './section';
import type { SecretField } from './view_seed_state';

interface KeySectionProps {
  readonly title: string;
  readonly description: string;
  readonly value: string;
  /** Left out: the value is no secret. */
  readonly secret?: {
    readonly field: SecretField;
    /**
     * Kept by the parent; a press on the eye only reports the field through onToggle.
     */
    readonly isMasked: boolean;
    readonly onToggle: (field: SecretField) => void;
  };
}

/** A value that can be copied whole, whether it shows or not. */
export function KeySection({ title, description, value, secret }: KeySectionProps) {
  // Holds the full value and not the masked text, so copying works without revealing. A value with
  // a secret prop is copied as sensitive, others plainly.
  const copied = { value, confirmation: KitMessages.copiedToClipboard, isSensitive: secret !== undefined };
  // A passphrase gets a fixed row of bullets. Other values keep their ends when longer than 16
  // characters: a key of 64 becomes 6 characters, 8 bullets and 6 characters.
  const masked = secret?.field === 'passphrase' ? maskedPassphrase : maskKey(value);
  // Without a secret, isMasked is undefined and the value itself shows. The data-is-key mark below
  // follows the text shown, so it can change with the mask.
  const shown = secret?.isMasked ? masked : value;
  return (
    <Section title={title} description={description} isSecret={secret !== undefined}>
      <GlassCard padding={4}>
        <div className={styles.row}>
          <span className={styles.value} data-is-key={!shown.includes(' ')} translate="no">
            {shown}
          </span>
          <span className={styles.buttons}>
            {secret && <MaskToggle {...secret} section={title} />}
            <button
              type="button"
              className="icon-button"
              aria-label={SeedViewMessages.actionOn(SeedViewMessages.copy, title)}
              title={SeedViewMessages.copy}
              data-ripple
              onClick={({ currentTarget }) => void copyValue(currentTarget, copied)}
            >
              <CopyIcon size={20} />
            </button>
          </span>
        </div>
      </GlassCard>
    </Section>
  );
}
