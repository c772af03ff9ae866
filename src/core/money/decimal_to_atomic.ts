/** Null for anything but digits with an optional point. Digits beyond `decimals` are cut off, never rounded. */
export function decimalToAtomic(text: string, decimals: number): bigint | null {
  const match = /^(\d+)(?:\.(\d*))?$/.exec(text.trim());
  if (!match) {
    return null;
  }
  const [, whole = '', fraction = ''] = match;
  return BigInt(whole + fraction.slice(0, decimals).padEnd(decimals, '0'));
}
