const shortValue = 8;

/** About how many characters a value has as JSON, without writing it. */
export function lengthOfJson(value: unknown): number {
  if (typeof value === 'string') {
    return value.length;
  }
  if (typeof value !== 'object' || value === null) {
    return shortValue;
  }
  let length = 0;
  for (const member of Object.values(value)) {
    length += shortValue + lengthOfJson(member);
  }
  return length;
}
