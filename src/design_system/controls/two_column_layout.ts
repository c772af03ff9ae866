import { type Box, moveItem, type Offset, type ReorderLayout } from './reorder';

/** Side by side in cells of one size: each item takes the cell of the next. */
export const twoColumnLayout: ReorderLayout = {
  columns: 2,
  follow: (offset) => offset,
  placeOf(boxes, from, { x, y }) {
    // The row first: whoever lets an item go below the last one means the end.
    const distances = boxes.map((_, index) => {
      const cell = between(boxes, from, index);
      return Math.abs(cell.y - y) * 1e4 + Math.abs(cell.x - x);
    });
    return distances.indexOf(Math.min(...distances));
  },
  restOf(boxes, index, { from, to }) {
    const order = moveItem([...boxes.keys()], from, to);
    return between(boxes, index, order.indexOf(index));
  },
};

function between(boxes: readonly Box[], from: number, to: number): Offset {
  const [start, end] = [boxes[from], boxes[to]];
  return start && end ? { x: end.left - start.left, y: end.top - start.top } : { x: 0, y: 0 };
}
