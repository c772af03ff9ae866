/*
 * Shows a labelled value in full with a copy button beside the label. `useCopy` supplies both the
 * action and `isCopied`, which turns the copy icon into a check mark. The text stays selectable,
 * so a part of it can be taken by hand.
 */
import { FullAddress } from '#/design_system/address/full_address';
import { IconButton } from '#/design_system/controls/icon_button';
import { useCopy } from '#/design_system/controls/use_copy';
import { CheckIcon, CopyIcon } from '#/design_system/icons/icons';
import { SwapFormMessages } from '#/l10n/swap_form_messages';
import styles from './swap_copyable_value.module.css';

interface SwapCopyableValueProps {
  readonly label: string;
  readonly value: string;
  /**
   * Also the base of the button's key: `swap_id` gives `swap_id_copy`. Left out, the button gets
   * no key either, instead of `undefined_copy`.
   */
  readonly viewKey?: string;
}

/** An address or an id with all its characters, and the way to copy them. */
export function SwapCopyableValue({ label, value, viewKey }: SwapCopyableValueProps) {
  const { isCopied, copy } = useCopy();
  return (
    <div className={styles.value} data-key={viewKey}>
      <div className={styles.line}>
        <span className={styles.label}>{label}</span>
        <IconButton
          label={SwapFormMessages.copy(label)}
          icon={isCopied ? CheckIcon : CopyIcon}
          size={18}
          className={styles.copy}
          viewKey={viewKey && `${viewKey}_copy`}
          onPressed={({ currentTarget }) => void copy(currentTarget, value, SwapFormMessages.copied)}
        />
      </div>
      <FullAddress address={value} accentColor="#fff" accentWeight={700} selectable className={styles.text} />
    </div>
  );
}
