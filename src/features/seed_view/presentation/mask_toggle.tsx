/*
 * Draws the eye button for one secret. It keeps no state: a press reports the field, and icon and
 * label follow isMasked.
 */
import type { Ref } from 'react';
import { EyeIcon, EyeOffIcon } from '#/design_system/icons/icons';
import { SeedViewMessages } from '#/l10n/seed_view_messages';
import type { SecretField } from './view_seed_state';

interface MaskToggleProps {
  /**
   * Goes to the button element itself, so a parent can reach it.
   */
  readonly ref?: Ref<HTMLButtonElement>;
  readonly field: SecretField;
  /** Whose secret it is. */
  readonly section: string;
  readonly isMasked: boolean;
  readonly onToggle: (field: SecretField) => void;
}

export function MaskToggle({ ref, field, section, isMasked, onToggle }: MaskToggleProps) {
  // Names what a press will do, not how things stand: a masked secret gets showSecret. The
  // aria-label adds the section, so several eyes on a page can be told apart.
  const label = isMasked ? SeedViewMessages.showSecret : SeedViewMessages.hideSecret;
  return (
    <button
      ref={ref}
      type="button"
      className="icon-button"
      aria-label={SeedViewMessages.actionOn(label, section)}
      title={label}
      data-key={`seed_view_mask_${field}`}
      data-flips
      data-ripple
      onClick={() => onToggle(field)}
    >
      {isMasked ? <EyeIcon size={20} /> : <EyeOffIcon size={20} />}
    </button>
  );
}
