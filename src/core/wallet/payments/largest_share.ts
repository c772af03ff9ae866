interface Share {
  readonly payee: string;
  readonly amount: bigint;
}

/**
 * Who gets most of a payment to several, with all that they get: that one tells whether it is made again. A web page could
 * else add a grain for somebody else. Null for a payment to nobody.
 */
export function largestShareOf(shares: readonly Share[]): Share | null {
  const amounts = new Map<string, bigint>();
  for (const { amount, payee } of shares) {
    amounts.set(payee, (amounts.get(payee) ?? 0n) + amount);
  }
  // Of equal shares it is the same one in whatever order they come.
  const all = [...amounts].sort().map(([payee, amount]) => ({ payee, amount }));
  return all.reduce<Share | null>(
    (most, share) => (most && most.amount >= share.amount ? most : share),
    null,
  );
}
