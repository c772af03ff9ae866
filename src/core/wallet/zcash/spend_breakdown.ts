import type { ZcashPool, ZcashTransactionDetails } from '#/platform/engines/zcash_calls';

/** Where the money of one transaction came from and went to. */
export interface ZcashSpendBreakdown {
  /** The account's own notes that it spends. */
  readonly spent: bigint;
  /** What comes back to the account, or comes in. */
  readonly received: bigint;
  readonly paidOut: bigint;
  /** Null when the details don't add up. */
  readonly fee: bigint | null;
  readonly spendPools: ReadonlySet<ZcashPool>;
  readonly notePools: ReadonlySet<ZcashPool>;
  readonly outputPools: ReadonlySet<ZcashPool>;
}

/** `ownAddresses` are the unified address and its receivers: all else was paid out. */
export function spendBreakdown(
  { notes, outputs, spends }: ZcashTransactionDetails,
  ownAddresses: ReadonlySet<string>,
): ZcashSpendBreakdown {
  const payments = outputs.filter(({ address }) => !ownAddresses.has(address));
  const spent = sumOf(spends.map(({ value }) => (value < 0n ? -value : value)));
  const received = sumOf(notes.map(({ value }) => value));
  const paidOut = sumOf(payments.map(({ value }) => value));
  const fee = spent - received - paidOut;
  return {
    spent,
    received,
    paidOut,
    fee: fee < 0n ? null : fee,
    spendPools: poolsOf(spends),
    notePools: poolsOf(notes),
    outputPools: poolsOf(payments),
  };
}

export const sumOf = (values: readonly bigint[]): bigint => values.reduce((sum, value) => sum + value, 0n);

const poolsOf = (parts: readonly { readonly pool: ZcashPool }[]) => new Set(parts.map(({ pool }) => pool));
