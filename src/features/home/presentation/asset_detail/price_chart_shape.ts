interface Point {
  readonly x: number;
  readonly y: number;
}

export interface PriceChartShape {
  /** For the `d` of a path. */
  readonly line: string;
  /** The same, closed along the lower edge. */
  readonly area: string;
  readonly end: Point;
}

/** Above the highest value and below the lowest. */
const margin = 8;

/** How a series is drawn in a box of this size, from left to right. */
export function priceChartShape(series: readonly number[], width: number, height: number): PriceChartShape {
  const points = pointsOf(series, width, height);
  const [start, ...others] = points;
  const end = points.at(-1) ?? start;
  const curves = others.map((point, index) => {
    const before = points[index] ?? start;
    return `Q${before.x} ${before.y} ${(before.x + point.x) / 2} ${(before.y + point.y) / 2}`;
  });
  const line = `M${start.x} ${start.y}${curves.join('')}L${end.x} ${end.y}`;
  return { line, area: `${line}L${end.x} ${height}L${start.x} ${height}Z`, end };
}

/** A series that says nothing about a change is a flat line through the middle. */
function pointsOf(series: readonly number[], width: number, height: number): readonly [Point, ...Point[]] {
  const [lowest, highest] = [Math.min(...series), Math.max(...series)];
  const [start, ...others] = series.map((value, index) => ({
    x: (index * width) / (series.length - 1),
    y: height - margin - ((value - lowest) / (highest - lowest)) * (height - 2 * margin),
  }));
  return start && highest > lowest
    ? [start, ...others]
    : [
        { x: 0, y: height / 2 },
        { x: width, y: height / 2 },
      ];
}
