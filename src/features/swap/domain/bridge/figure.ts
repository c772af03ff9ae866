const decimalNumber = /^[-+]?(?:\d+(?:\.\d*)?|\.\d+)(?:e[-+]?\d+)?$/i;

/** A number that the bridge names, as one or as a text. */
export function figure(value: unknown): number | null {
  if (typeof value === 'string') {
    const text = value.trim();
    return decimalNumber.test(text) ? Number(text) : null;
  }
  return typeof value === 'number' || typeof value === 'bigint' ? Number(value) : null;
}

/** The same for a limit or a fee, which is never below 0. */
export function bound(value: unknown): number | null {
  const number = figure(value);
  return number !== null && Number.isFinite(number) && number >= 0 ? number : null;
}

/** The same for what an amount brings, which is always something. */
export function output(value: unknown): number | null {
  const number = bound(value);
  return number === 0 ? null : number;
}
