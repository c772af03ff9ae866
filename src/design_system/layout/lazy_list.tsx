import { memo, type ReactNode, type RefObject, useLayoutEffect, useMemo, useRef, useState } from 'react';
import { equals } from '#/toolkit/equality';
import styles from './lazy_list.module.css';
import { ListLayout, type ShownPart } from './list_layout';

interface LazyListProps<Entry> {
  readonly entries: readonly Entry[];
  /** Tells each entry from all others, and stays the same as long as it means the same. */
  readonly keyOf: (entry: Entry) => string;
  /** Draws an entry. While this function is the same one, an equal entry isn't drawn again. */
  readonly build: (entry: Entry) => ReactNode;
  /** Of an entry with the gap below it. */
  readonly estimatedHeight: number;
  /** The element that scrolls. */
  readonly scroller: RefObject<HTMLDivElement | null>;
  readonly onScroll?: () => void;
  readonly header?: ReactNode;
  readonly footer?: ReactNode;
  readonly className?: string;
}

/** Beyond both edges, so that a quick finger finds rows. */
const marginPx = 600;
const firstGuess: ShownPart = { first: 0, end: 12, before: 0, after: 0 };

/** A list that scrolls and draws what is in sight only, however long it is. The entries may have any height. */
export function LazyList<Entry>({
  entries,
  keyOf,
  build,
  estimatedHeight,
  scroller,
  onScroll,
  header,
  footer,
  className = '',
}: LazyListProps<Entry>) {
  const start = useRef<HTMLDivElement>(null);
  const list = useRef<HTMLDivElement>(null);
  const [layout] = useState(() => new ListLayout(estimatedHeight));
  const [shown, setShown] = useState(firstGuess);
  const keys = useMemo(() => entries.map(keyOf), [entries, keyOf]);

  const follow = () => {
    if (scroller.current && start.current) {
      const top = scroller.current.scrollTop - start.current.offsetTop;
      const next = layout.between(top - marginPx, top + scroller.current.clientHeight + marginPx);
      setShown((last) => (equals(last, next) ? last : next));
    }
  };
  useLayoutEffect(() => layout.place(keys), [layout, keys]);
  // After every render: what has just been drawn for the first time may be higher or lower than it was thought to be.
  useLayoutEffect(() => {
    const rows = [...(list.current?.children ?? [])];
    layout.measure(
      shown.first,
      rows.map((row) => row.getBoundingClientRect().height),
    );
    follow();
  });
  return (
    <div
      ref={scroller}
      className={`${styles.scroller} ${className}`}
      onScroll={() => {
        follow();
        onScroll?.();
      }}
    >
      {header}
      <div ref={start} className={styles.space} style={{ height: shown.before }} />
      <div ref={list}>
        {entries.slice(shown.first, shown.end).map((entry) => (
          <Row key={keyOf(entry)} entry={entry} build={build as (entry: unknown) => ReactNode} />
        ))}
      </div>
      <div className={styles.space} style={{ height: shown.after }} />
      {footer}
    </div>
  );
}

interface RowProps {
  readonly entry: unknown;
  readonly build: (entry: unknown) => ReactNode;
}

const Row = memo(
  function Row({ entry, build }: RowProps) {
    return <div>{build(entry)}</div>;
  },
  (last, next) => last.build === next.build && equals(last.entry, next.entry),
);
