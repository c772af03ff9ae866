/*
 * Shows the recovery phrase in a grid, either veiled by a button that reveals it or with a toggle
 * that masks it again, and offers to copy it in both cases. Whether it is masked is decided by the
 * parent: both buttons only report the field 'seed' and wait for a new isMasked. The section
 * itself remembers just whether the phrase has been visible, which decides where keyboard focus
 * goes.
 */
import { useRef, useState } from 'react';
import { GlassButton } from '#/design_system/controls/glass_button';
import { takeFocus } from '#/design_system/controls/take_focus';
import { CopyIcon, EyeIcon } from '#/design_system/icons/icons';
import { GlassCard } from '#/design_system/surfaces/glass_card';
import { SeedViewMessages } from '#/l10n/seed_view_messages';
import { copyValue } from './copy_value';
import { MaskToggle } from './mask_toggle';
import { Section } from './section';
import { SeedGrid } from './seed_grid';
import styles from './seed_section.module.css';
import type { SecretField } from './view_seed_state';

interface SeedSectionProps {
  readonly words: readonly string[];
  readonly isMasked: boolean;
  readonly onToggle: (field: SecretField) => void;
  readonly onCopied: () => void;
}

/** The recovery phrase under a veil that a tap takes away. */
export function SeedSection({ words, isMasked, onToggle, onCopied }: SeedSectionProps) {
  // Empty once the section is unmounted; copying then stops before the phrase is handed on.
  const card = useRef<HTMLDivElement>(null);
  // Goes from false to true and never back. It tells a first veil, which must leave focus alone,
  // from one that returns and takes over the focus of the vanished toggle.
  const [wasShown, setWasShown] = useState(false);
  // Set while rendering, so the second condition is vital: without it every render of a visible
  // phrase would ask for another one without end.
  if (!isMasked && !wasShown) {
    setWasShown(true);
  }
  const copy = async () => {
    const confirmation = SeedViewMessages.phraseCopied;
    // Single spaces join the words, so ['zoo', 'zoo', 'wrong'] is copied as 'zoo zoo wrong',
    // masked or not.
    const phrase = { value: words.join(' '), confirmation, isSensitive: true };
    // Who was not given the phrase must not count as having saved it.
    if (card.current && (await copyValue(card.current, phrase))) {
      onCopied();
    }
  };
  return (
    <Section
      title={SeedViewMessages.seedTitle}
      description={SeedViewMessages.seedBody}
      isSecret
      control={
        <div className={styles.control}>
          {!isMasked && (
            <MaskToggle
              ref={takeFocus}
              field="seed"
              section={SeedViewMessages.seedTitle}
              isMasked={false}
              onToggle={onToggle}
            />
          )}
        </div>
      }
    >
      <div ref={card} className={styles.card}>
        <GlassCard>
          <SeedGrid words={words} isMasked={isMasked} />
        </GlassCard>
        {isMasked && (
          <button
            ref={wasShown ? takeFocus : undefined}
            type="button"
            className={styles.overlay}
            data-key="seed_view_reveal_phrase"
            data-ripple
            onClick={() => onToggle('seed')}
          >
            <span className={styles.hint}>
              <EyeIcon size={28} />
              {SeedViewMessages.tapToReveal}
            </span>
          </button>
        )}
      </div>
      <div className={styles.copy}>
        <GlassButton
          label={SeedViewMessages.copyPhrase}
          variant="secondary"
          icon={<CopyIcon size={20} />}
          expand
          viewKey="seed_view_copy_phrase"
          onPressed={() => void copy()}
        />
      </div>
    </Section>
  );
}
