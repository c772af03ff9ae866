import { Children, isValidElement, type ReactNode, useRef } from 'react';
import styles from './spread_column.module.css';
import { SpreadGap, type SpreadGapProps } from './spread_gap';
import { useSizes } from './use_sizes';

interface SpreadColumnProps {
  /** Where the content lies when it doesn't fill the height although every gap is open. */
  readonly mainAxisAlignment?: 'start' | 'center' | 'end';
  readonly crossAxisAlignment?: 'start' | 'center' | 'end' | 'stretch' | 'baseline';
  /** Moves children that begin at one edge so that they look centred: the middle one of their widths is. */
  readonly balanced?: boolean;
  readonly children: ReactNode;
}

/**
 * Fills the screen when its content is short, by opening the gaps between, and scrolls with its parent when it is
 * long. All gaps open alike, also those of a column directly inside this one:
 *
 *     <SpreadColumn mainAxisAlignment="center">
 *       <Badge />
 *       <SpreadGap min={12} max={24} />
 *       <Title />
 *     </SpreadColumn>
 */
export function SpreadColumn({
  mainAxisAlignment = 'start',
  crossAxisAlignment = 'center',
  balanced = false,
  children,
}: SpreadColumnProps) {
  const column = useRef<HTMLDivElement>(null);
  useSizes(column, (element) => {
    if (balanced) {
      balance(element);
    }
  });
  return (
    <div
      ref={column}
      className={styles.column}
      style={{ '--spread': spreadOf(children) }}
      data-main={mainAxisAlignment}
      data-cross={crossAxisAlignment}
      data-balanced={balanced}
    >
      {children}
    </div>
  );
}

/** By how many pixels all gaps together can open. */
function spreadOf(children: ReactNode): number {
  return Children.toArray(children).reduce<number>((sum, child) => {
    if (isValidElement<SpreadGapProps>(child) && child.type === SpreadGap) {
      return sum + child.props.max - child.props.min;
    }
    if (isValidElement<SpreadColumnProps>(child) && child.type === SpreadColumn) {
      return sum + spreadOf(child.props.children);
    }
    return sum;
  }, 0);
}

function balance(column: HTMLElement): void {
  const children = [...column.children].filter((child) => child instanceof HTMLElement);
  const widths = children.filter(({ dataset }) => !dataset.spreadGap).map(({ offsetWidth }) => offsetWidth);
  const widest = Math.max(0, ...children.map(({ offsetWidth }) => offsetWidth));
  const mean = widths.reduce((sum, width) => sum + width, 0) / widths.length;
  column.style.setProperty('--widest', `${widest}px`);
  column.style.setProperty('--inset', `${widths.length ? widest - mean : 0}px`);
}
