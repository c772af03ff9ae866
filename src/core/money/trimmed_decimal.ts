/** From here on a double has no digits after the point, and `toFixed` would write it with an exponent. */
const huge = 1e21;
const mostDecimals = 100;

/** The nearest decimal with so many digits after the point, less the zeros at its end: "1.5", "2". */
export function trimmedDecimal(decimals: number, value: number): string {
  if (Math.abs(value) >= huge) {
    return `${BigInt(value)}`;
  }
  const text = value.toFixed(Math.min(decimals, mostDecimals));
  return text.includes('.') ? text.replace(/\.?0+$/, '') : text;
}
