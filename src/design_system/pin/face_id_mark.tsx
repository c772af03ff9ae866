/*
 * Draws the mark as a single path computed from the size, with a view box of that same size, so
 * one unit of the path is one pixel.
 */
import type { IconProps } from '../icons/create_icon';

/** A face between four corners. Its lines keep their width at every size. */
export function FaceIdMark({ size = 14, strokeWidth = 2 }: IconProps) {
  return (
    <svg
      width={size}
      height={size}
      viewBox={`0 0 ${size} ${size}`}
      fill="none"
      stroke="currentColor"
      strokeWidth={strokeWidth}
      strokeLinecap="round"
      strokeLinejoin="round"
      aria-hidden="true"
    >
      <path d={`${corners(size)}${face(size)}`} />
    </svg>
  );
}

/**
 * At size 14 the first corner starts at (1, 5.76), rises to 3.1, turns with a radius of 2.1 and
 * ends at (5.76, 1). The inset of 1 is half the default stroke, which keeps the line inside the
 * box.
 */
function corners(size: number): string {
  const [near, far] = [1, size - 1];
  const radius = 0.15 * size;
  const reach = 0.19 * size + radius;
  return [
    [near, near],
    [near, far],
    [far, near],
    [far, far],
  ]
    .map(([x = 0, y = 0]) => {
      const [right, down] = [x === near ? 1 : -1, y === near ? 1 : -1];
      const start = `M${x} ${y + down * reach}V${y + down * radius}`;
      // Mirroring a corner along one axis reverses the direction of its arc, so the sweep flag is
      // 1 only where both signs agree.
      const turn = `A${radius} ${radius} 0 0 ${Number(right === down)} ${x + right * radius} ${y}`;
      return `${start}${turn}H${x + right * reach}`;
    })
    .join('');
}

function face(size: number): string {
  const at = (x: number, y: number) => `${x * size} ${y * size}`;
  const eyes = `M${at(0.35, 0.36)}L${at(0.35, 0.46)}M${at(0.65, 0.36)}L${at(0.65, 0.46)}`;
  // The mouth runs from right to left with sweep 1, which makes it bulge downwards.
  return `${eyes}M${at(0.66, 0.582)}A${at(0.19, 0.19)} 0 0 1 ${at(0.34, 0.582)}`;
}
