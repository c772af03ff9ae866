let dollars: Intl.NumberFormat | null = null;

export const FiatFormatter = {
  /** 1234.5 → "$1,234.50" */
  usd(value: number): string {
    dollars ??= new Intl.NumberFormat('en-US', { style: 'currency', currency: 'USD' });
    return dollars.format(value);
  },

  /** Whether a value above zero would read as none; say "less than" then. */
  roundsToZero(value: number): boolean {
    return value > 0 && FiatFormatter.usd(value) === FiatFormatter.usd(0);
  },
};
