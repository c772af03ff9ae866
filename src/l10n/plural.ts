interface PluralForms {
  /** Without it, zero reads like many. */
  readonly zero?: string;
  readonly one: string;
  readonly other: string;
}

export function plural(count: number, { zero, one, other }: PluralForms): string {
  if (count === 0) {
    return zero ?? other;
  }
  return count === 1 ? one : other;
}
