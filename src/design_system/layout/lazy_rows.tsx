import { memo, type ReactNode, useEffectEvent, useLayoutEffect, useMemo, useRef, useState } from 'react';
import { equals } from '#/toolkit/equality';
import styles from './lazy_rows.module.css';
import { ListLayout, type ShownPart } from './list_layout';

export interface LazyRowsProps<Entry> {
  readonly entries: readonly Entry[];
  /** Tells each entry from all others, and stays the same as long as it means the same. */
  readonly keyOf: (entry: Entry) => string;
  /** Draws an entry. While this function is the same one, an equal entry isn't drawn again. */
  readonly build: (entry: Entry) => ReactNode;
  /** Of an entry with the gap below it. */
  readonly estimatedHeight: number;
  /** Screen readers then say how many there are. Default: false. */
  readonly isList?: boolean;
}

/** Beyond both edges, so that a quick finger finds rows. */
const marginPx = 600;
const firstGuess: ShownPart = { first: 0, end: 12, before: 0, after: 0 };

/**
 * The part of a long list that is in sight where the page or sheet around it scrolls, and room for the rest. The entries may
 * have any height.
 */
export function LazyRows<Entry>({
  entries,
  keyOf,
  build,
  estimatedHeight,
  isList = false,
}: LazyRowsProps<Entry>) {
  const start = useRef<HTMLDivElement>(null);
  const list = useRef<HTMLDivElement & HTMLUListElement>(null);
  const scroller = useRef<Element | null>(null);
  const [layout] = useState(() => new ListLayout(estimatedHeight));
  const [shown, setShown] = useState(firstGuess);
  const keys = useMemo(() => entries.map(keyOf), [entries, keyOf]);

  const follow = useEffectEvent(() => {
    if (scroller.current && start.current) {
      const sight = scroller.current.getBoundingClientRect();
      const top = sight.top - start.current.getBoundingClientRect().top;
      const next = layout.between(top - marginPx, top + sight.height + marginPx);
      setShown((last) => (equals(last, next) ? last : next));
    }
  });
  useLayoutEffect(() => {
    const found = scrollerAround(start.current);
    scroller.current = found;
    const listener = () => follow();
    const resizes = new ResizeObserver(listener);
    resizes.observe(found);
    found.addEventListener('scroll', listener, { passive: true });
    return () => {
      resizes.disconnect();
      found.removeEventListener('scroll', listener);
    };
  }, []);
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
  // Where all are in sight, one that is added drives none out for a moment: it would lose the focus.
  const end = shown.after > 0 ? shown.end : shown.end + 1;
  const [List, Item] = isList ? (['ul', 'li'] as const) : (['div', 'div'] as const);
  return (
    <>
      <div ref={start} className={styles.space} style={{ height: shown.before }} />
      <List ref={list} className={styles.rows}>
        {entries.slice(shown.first, end).map((entry, index) => (
          <Item
            key={keyOf(entry)}
            aria-posinset={isList ? shown.first + index + 1 : undefined}
            aria-setsize={isList ? entries.length : undefined}
          >
            <Row entry={entry} build={build as (entry: unknown) => ReactNode} />
          </Item>
        ))}
      </List>
      <div className={styles.space} style={{ height: shown.after }} />
    </>
  );
}

interface RowProps {
  readonly entry: unknown;
  readonly build: (entry: unknown) => ReactNode;
}

const Row = memo(
  function Row({ entry, build }: RowProps) {
    return build(entry);
  },
  (last, next) => last.build === next.build && equals(last.entry, next.entry),
);

function scrollerAround(element: Element | null): Element {
  let around = element?.parentElement ?? null;
  while (around && !/auto|scroll/.test(getComputedStyle(around).overflowY)) {
    around = around.parentElement;
  }
  return around ?? document.body;
}
