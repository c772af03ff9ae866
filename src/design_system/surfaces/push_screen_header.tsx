import type { ReactNode } from 'react';
import { KitMessages } from '#/l10n/kit_messages';
import { BackButton } from '../controls/back_button';
import type { Icon } from '../icons/create_icon';
import { CloseIcon } from '../icons/icons';
import styles from './push_screen_header.module.css';

export interface PushScreenHeaderProps {
  readonly title: string;
  readonly subtitle?: string;
  /** Takes the place of the subtitle. */
  readonly below?: ReactNode;
  /** Left out: there is no button, and the title stays in the middle. */
  readonly onBack?: () => void;
  /** `CloseIcon` on a screen that closes rather than goes back. */
  readonly backIcon?: Icon;
  /** Gets a square of 40. */
  readonly trailing?: ReactNode;
}

export function PushScreenHeader({
  title,
  subtitle,
  below,
  onBack,
  backIcon,
  trailing,
}: PushScreenHeaderProps) {
  return (
    <header className={styles.header}>
      <div className={styles.end}>
        {onBack && (
          <BackButton
            label={backIcon === CloseIcon ? KitMessages.close : undefined}
            icon={backIcon}
            viewKey="push_header_back"
            onTap={onBack}
          />
        )}
      </div>
      <div className={styles.middle}>
        {title && <h1 className={styles.title}>{title}</h1>}
        {below ? (
          <div className={styles.below}>{below}</div>
        ) : (
          subtitle && <p className={styles.subtitle}>{subtitle}</p>
        )}
      </div>
      <div className={styles.end}>{trailing}</div>
    </header>
  );
}
