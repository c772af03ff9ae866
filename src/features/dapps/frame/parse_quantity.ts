/** Few enough digits to count with at once. */
const quantity = /^(?:0x[0-9a-fA-F]{1,1000}|\d{1,1000})$/;

/** A number as pages write it: 1, "1" or "0x1". Null for anything else, and below zero. */
export function parseQuantity(value: unknown): bigint | null {
  if (typeof value === 'bigint' || (typeof value === 'number' && Number.isInteger(value))) {
    return value < 0 ? null : BigInt(value);
  }
  const text = typeof value === 'string' ? value.trim() : '';
  return quantity.test(text) ? BigInt(text) : null;
}
