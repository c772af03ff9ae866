/*
 * Turns the caller's list into icon buttons, in its order. While busy they keep their places but
 * get no action, so the row does not change its width.
 */
import { IconButton } from '#/design_system/controls/icon_button';
import { KeepsTyping } from '#/design_system/controls/keeps_typing';
import type { Icon } from '#/design_system/icons/create_icon';
import styles from './send_recipient_row.module.css';

interface RecipientButtonsProps {
  readonly buttons: ReadonlyArray<{
    /**
     * Also the key of the button, so no two in a row may share one.
     */
    readonly label: string;
    readonly icon: Icon;
    readonly act: () => void;
  }>;
  readonly isBusy?: boolean;
}

/** At the end of the recipient's row. */
export function RecipientButtons({ buttons, isBusy = false }: RecipientButtonsProps) {
  return (
    <KeepsTyping>
      {buttons.map(({ label, icon, act }) => (
        <IconButton
          key={label}
          label={label}
          icon={icon}
          size={22}
          className={styles.action}
          onPressed={isBusy ? undefined : act}
        />
      ))}
    </KeepsTyping>
  );
}
