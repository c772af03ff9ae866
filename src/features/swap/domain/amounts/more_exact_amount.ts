/** With which the dollar bridge tells what it has paid out. */
const toldPlaces = 6;

/** What an order has brought, as told later. An amount that only lacks its last places is the one that was known. */
export function moreExactAmount(
  told: bigint | null,
  known: bigint | null,
  { decimals }: { readonly decimals: number },
): bigint | null {
  if (told === null || known === null) {
    return told ?? known;
  }
  const unit = 10n ** BigInt(Math.max(0, decimals - toldPlaces));
  return known - (known % unit) === told ? known : told;
}
