/*
 * Lays its children out as a list whose row height depends on their number and the measured height
 * of the area around it. A `ResizeObserver` keeps that height current.
 */
import { Children, type ReactNode, useLayoutEffect, useRef, useState } from 'react';
import styles from './network_grid.module.css';
import { rowHeightFor } from './row_height_for';

/** Two tiles to a row, as high as its parent allows; what doesn't fit can be scrolled to. */
export function NetworkGrid({ children }: { children: ReactNode }) {
  const area = useRef<HTMLDivElement>(null);
  const [height, setHeight] = useState(Number.POSITIVE_INFINITY);
  useLayoutEffect(() => {
    const { current } = area;
    if (!current) {
      return;
    }
    const measure = () => setHeight(current.clientHeight);
    // Measured before the first paint, so the infinite starting height is never seen.
    measure();
    const observer = new ResizeObserver(measure);
    observer.observe(current);
    return () => observer.disconnect();
  }, []);
  // Leaves out null and false children, so the count matches the cells.
  const tiles = Children.toArray(children);
  return (
    <div ref={area} className={styles.area}>
      <ul className={styles.grid} style={{ '--row-height': `${rowHeightFor(tiles.length, height)}px` }}>
        {Children.map(tiles, (tile) => (
          <li>{tile}</li>
        ))}
      </ul>
    </div>
  );
}
