import type { ReactNode, RefObject } from 'react';
import styles from './lazy_list.module.css';
import { LazyRows, type LazyRowsProps } from './lazy_rows';

interface LazyListProps<Entry> extends LazyRowsProps<Entry> {
  /** The element that scrolls. */
  readonly scroller: RefObject<HTMLDivElement | null>;
  readonly onScroll?: () => void;
  readonly header?: ReactNode;
  readonly footer?: ReactNode;
  readonly className?: string;
}

/** A list that scrolls and draws what is in sight only, however long it is. */
export function LazyList<Entry>({
  scroller,
  onScroll,
  header,
  footer,
  className = '',
  ...rows
}: LazyListProps<Entry>) {
  return (
    <div ref={scroller} className={`${styles.scroller} ${className}`} onScroll={onScroll}>
      {header}
      <LazyRows {...rows} />
      {footer}
    </div>
  );
}
