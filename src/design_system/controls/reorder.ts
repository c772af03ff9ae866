export interface Box {
  readonly top: number;
  readonly height: number;
}

/** The place that an item moved by `offset` takes: it passes each neighbour whose middle its edge has reached. */
export function placeOf(boxes: readonly Box[], from: number, offset: number): number {
  const held = boxes[from];
  if (!held) {
    return from;
  }
  const top = held.top + offset;
  const passes = ({ top: neighbour, height }: Box, index: number) => {
    const middle = neighbour + height / 2;
    return index > from ? top + held.height > middle : top < middle;
  };
  const passed = boxes.filter((box, index) => index !== from && passes(box, index));
  const after = passed.filter(({ top }) => top > held.top).length;
  return from + after - (passed.length - after);
}

/** How far an item rests from where it was when it has moved to another place. */
export function offsetAt(boxes: readonly Box[], from: number, to: number): number {
  const passed = to > from ? boxes.slice(from + 1, to + 1) : boxes.slice(to, from);
  const way = passed.reduce((sum, { height }) => sum + height, 0);
  return to < from ? -way : way;
}

export function moveItem<T>(items: readonly T[], from: number, to: number): readonly T[] {
  const moved = items.slice(from, from + 1);
  return items.toSpliced(from, 1).toSpliced(to, 0, ...moved);
}
