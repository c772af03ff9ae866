import type { ReactNode } from 'react';
import { IconButton } from '#/design_system/controls/icon_button';
import { CloseIcon } from '#/design_system/icons/icons';
import { SwapFormMessages } from '#/l10n/swap_form_messages';
import styles from './swap_sheet.module.css';

interface SwapSheetProps {
  readonly title: string;
  readonly onClose: () => void;
  /** Fills what is left of the sheet, and scrolls by itself. */
  readonly children: ReactNode;
}

/** A sheet with a list, as high as the user drags it. */
export function SwapSheet({ title, onClose, children }: SwapSheetProps) {
  return (
    <div className={styles.sheet}>
      <div className={styles.handle} />
      <div className={styles.head}>
        <h2 className={styles.title}>{title}</h2>
        <IconButton
          label={SwapFormMessages.close}
          icon={CloseIcon}
          size={22}
          className={styles.close}
          viewKey="swap_sheet_close"
          onPressed={onClose}
        />
      </div>
      {children}
    </div>
  );
}
