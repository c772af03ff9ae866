/** Exact, without trailing zeros: 1500 with 3 decimals is "1.5", 2000 is "2". */
export function atomicToDecimal(atomic: bigint, decimals: number): string {
  // The remainder of a negative bigint is negative too, and its minus would end up among the
  // decimals.
  if (atomic < 0n) {
    return `-${atomicToDecimal(-atomic, decimals)}`;
  }
  if (decimals <= 0) {
    return atomic.toString();
  }
  const unit = 10n ** BigInt(decimals);
  // Padding restores lost zeros: 1005 with 3 decimals leaves 5, then "005", hence "1.005".
  const fraction = (atomic % unit).toString().padStart(decimals, '0').replace(/0+$/, '');
  const whole = (atomic / unit).toString();
  return fraction === '' ? whole : `${whole}.${fraction}`;
}

export function weiToEthDecimal(wei: bigint): string {
  return atomicToDecimal(wei, 18);
}
