import type { ReactNode } from 'react';
import type { Icon } from '../icons/create_icon';
import styles from './placeholder.module.css';

interface PlaceholderProps {
  readonly icon: Icon;
  readonly iconColor?: string;
  readonly title: string;
  readonly message: string;
  /** What can be done about it. */
  readonly children: ReactNode;
}

/** Stands in the middle of a screen that has nothing to show. */
export function Placeholder({
  icon: PlaceholderIcon,
  iconColor,
  title,
  message,
  children,
}: PlaceholderProps) {
  return (
    <div className={styles.view}>
      <span className={styles.icon} style={{ color: iconColor }}>
        <PlaceholderIcon size={32} />
      </span>
      <h2 className={styles.title}>{title}</h2>
      <p className={styles.message}>{message}</p>
      {children}
    </div>
  );
}
