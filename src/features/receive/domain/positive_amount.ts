const plainDecimal = /^(\d+\.?\d*|\.\d+)$/;

/** The number in the text; 0 when there is none above zero. */
export function positiveNumberOf(text: string): number {
  const trimmed = text.trim();
  const value = plainDecimal.test(trimmed) ? Number(trimmed) : 0;
  return Number.isFinite(value) ? value : 0;
}

export function isPositiveAmount(text: string): boolean {
  return positiveNumberOf(text) > 0;
}
