/*
 * Sets a title as a third-level heading and puts `trailing` behind it in the same block; without
 * it the heading stands alone.
 */
import type { ReactNode } from 'react';
import styles from './swap_section_header.module.css';

interface SwapSectionHeaderProps {
  readonly title: string;
  /** At the end of the line. */
  readonly trailing?: ReactNode;
}

export function SwapSectionHeader({ title, trailing }: SwapSectionHeaderProps) {
  return (
    <div className={styles.header}>
      <h3 className={styles.title}>{title}</h3>
      {trailing}
    </div>
  );
}
