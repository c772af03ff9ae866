interface Span {
  readonly top: number;
  readonly height: number;
}

export interface Box extends Span {
  readonly left: number;
  readonly width: number;
}

export interface Offset {
  readonly x: number;
  readonly y: number;
}

/** How items make room for one that is dragged. */
export interface ReorderLayout {
  readonly columns: number;
  /** How far an item goes with a finger that has moved by `offset`. */
  follow(offset: Offset): Offset;
  /** The place that an item moved by `offset` takes. */
  placeOf(boxes: readonly Box[], from: number, offset: Offset): number;
  /** How far an item rests from where it was, when that at `from` has gone to `to`. */
  restOf(boxes: readonly Box[], index: number, move: { readonly from: number; readonly to: number }): Offset;
}

/** The place that an item moved by `offset` takes: it passes each neighbour whose middle its edge has reached. */
export function placeOf(boxes: readonly Span[], from: number, offset: number): number {
  const held = boxes[from];
  if (!held) {
    return from;
  }
  const top = held.top + offset;
  const passes = ({ top: neighbour, height }: Span, index: number) => {
    const middle = neighbour + height / 2;
    return index > from ? top + held.height > middle : top < middle;
  };
  const passed = boxes.filter((box, index) => index !== from && passes(box, index));
  const after = passed.filter(({ top }) => top > held.top).length;
  return from + after - (passed.length - after);
}

/** How far an item rests from where it was when it has moved to another place. */
export function offsetAt(boxes: readonly Span[], from: number, to: number): number {
  const passed = to > from ? boxes.slice(from + 1, to + 1) : boxes.slice(to, from);
  const way = passed.reduce((sum, { height }) => sum + height, 0);
  return to < from ? -way : way;
}

/** One below the other. */
export const columnLayout: ReorderLayout = {
  columns: 1,
  follow: ({ y }) => ({ x: 0, y }),
  placeOf: (boxes, from, { y }) => placeOf(boxes, from, y),
  restOf(boxes, index, { from, to }) {
    const room = boxes[from]?.height ?? 0;
    const passed = index > from && index <= to ? -room : index < from && index >= to ? room : 0;
    return { x: 0, y: index === from ? offsetAt(boxes, from, to) : passed };
  },
};

export function moveItem<T>(items: readonly T[], from: number, to: number): readonly T[] {
  const moved = items.slice(from, from + 1);
  return items.toSpliced(from, 1).toSpliced(to, 0, ...moved);
}
