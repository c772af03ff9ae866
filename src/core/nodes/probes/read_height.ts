/** Null for anything but a whole number above zero. */
export function readHeight(value: unknown): number | null {
  return Number.isSafeInteger(value) && Number(value) > 0 ? Number(value) : null;
}
