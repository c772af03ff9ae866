/*
 * Draws a series as a curve that follows the size of its box. The size starts at zero and is
 * filled in by useSizes; priceChartShape then turns series and size into paths. The SVG stays
 * empty until both sides are above zero.
 */
import { useId, useRef, useState } from 'react';
import { useSizes } from '#/design_system/layout/use_sizes';
import { equals } from '#/toolkit/equality';
import styles from './asset_price_chart.module.css';
import { priceChartShape } from './price_chart_shape';

interface AssetPriceChartProps {
  /** From left to right; the last value is marked. */
  readonly series: readonly number[];
  readonly color: string;
}

/** A smooth line over a fading area. It fills the place that it gets. */
export function AssetPriceChart({ series, color }: AssetPriceChartProps) {
  // An url(#…) is looked up in the whole document, so charts with the same id would share one
  // gradient.
  const fill = useId();
  const box = useRef<HTMLDivElement>(null);
  const [size, setSize] = useState({ width: 0, height: 0 });
  // Handing back the old object lets React skip the render; a new one with equal numbers would
  // count as a change.
  useSizes(box, ({ clientWidth: width, clientHeight: height }) =>
    setSize((last) => (equals(last, { width, height }) ? last : { width, height })),
  );
  const { line, area, end } = priceChartShape(series, size.width, size.height);
  return (
    <div ref={box} className={styles.box} style={{ color }}>
      <svg className={styles.chart} aria-hidden="true">
        {size.width > 0 && size.height > 0 && (
          <>
            <linearGradient id={fill} gradientUnits="userSpaceOnUse" x2="0" y2={size.height}>
              <stop stopColor="currentColor" stopOpacity={0.3} />
              <stop stopColor="currentColor" stopOpacity={0} offset={1} />
            </linearGradient>
            <path d={area} fill={`url(#${fill})`} />
            <path d={line} className={styles.line} />
            <circle cx={end.x} cy={end.y} r={8} fill="currentColor" opacity={0.25} />
            <circle cx={end.x} cy={end.y} r={4} fill="currentColor" />
          </>
        )}
      </svg>
    </div>
  );
}
