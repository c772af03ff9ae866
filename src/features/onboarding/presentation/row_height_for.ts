const gap = 12;
const [lowest, highest] = [48, 112];
/** What a tile needs for its name below its logo; lower ones have it beside and grow no higher than this. */
const [stacked, highestBeside] = [88, 72];

/** How high the rows of two tiles can be, so that all tiles fit where that is possible. */
export function rowHeightFor(tileCount: number, availableHeight: number): number {
  const rows = Math.floor((tileCount + 1) / 2);
  if (rows === 0 || !Number.isFinite(availableHeight)) {
    return highest;
  }
  const height = (availableHeight - gap * (rows - 1)) / rows;
  return height >= stacked ? Math.min(height, highest) : Math.min(Math.max(height, lowest), highestBeside);
}
