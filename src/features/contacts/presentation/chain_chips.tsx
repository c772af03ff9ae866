import { type ReactNode, useLayoutEffect, useRef } from 'react';
import type { CoinType } from '#/core/coins/coin_type';
import styles from './chain_chips.module.css';

interface ChainChipsProps {
  /** Its chip is brought into sight. */
  readonly selected: CoinType;
  readonly viewKey?: string;
  readonly children: ReactNode;
}

/** A row of chips that scrolls sideways, from one edge of the screen to the other. */
export function ChainChips({ selected, viewKey, children }: ChainChipsProps) {
  const row = useRef<HTMLDivElement>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: another coin, another chip.
  useLayoutEffect(() => {
    const chip = row.current?.querySelector<HTMLElement>('[data-selected="true"]');
    if (!row.current || !chip) {
      return;
    }
    const { current } = row;
    // Not `scrollIntoView`, which would move the page too.
    const observer = new ResizeObserver(() => {
      current.scrollLeft = chip.offsetLeft - (current.clientWidth - chip.offsetWidth) / 2;
    });
    observer.observe(chip);
    return () => observer.disconnect();
  }, [selected]);
  return (
    <div ref={row} className={styles.row} data-key={viewKey}>
      {children}
    </div>
  );
}
