import type { ReactNode } from 'react';
import type { Icon } from '#/design_system/icons/create_icon';
import styles from './home_banner.module.css';

interface HomeBannerProps {
  readonly icon: Icon;
  readonly title: string;
  readonly body: string;
  readonly viewKey: string;
  /** The button that does something about it. */
  readonly children: ReactNode;
}

/** Says why the figures below it may be old. */
export function HomeBanner({ icon: BannerIcon, title, body, viewKey, children }: HomeBannerProps) {
  return (
    // It comes over a payment that somebody may be about to open: until it can have been read, that takes the tap.
    <div className={styles.banner} role="status" data-key={viewKey} data-unread>
      <span className={styles.sign}>
        <BannerIcon size={18} />
      </span>
      <div className={styles.message}>
        <div className={styles.texts}>
          <p className={styles.title}>{title}</p>
          <p className={styles.body}>{body}</p>
        </div>
        {children}
      </div>
    </div>
  );
}
