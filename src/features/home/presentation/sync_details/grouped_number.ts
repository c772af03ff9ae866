let format: Intl.NumberFormat | null = null;

/** "1,234,000", as the phone's language writes it. */
export function groupedNumber(count: number): string {
  format ??= new Intl.NumberFormat();
  return format.format(count);
}
