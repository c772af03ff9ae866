/** The newest of a list that has them first. What is still open never goes, and finished records make room for it. */
export function withinLimit<T>(
  most: number,
  records: readonly T[],
  isOpen: (record: T) => boolean,
): readonly T[] {
  let room = Math.max(0, most - records.filter(isOpen).length);
  return records.filter((record) => {
    const stays = isOpen(record);
    if (!stays) {
      room -= 1;
    }
    return stays || room >= 0;
  });
}
