/**
 * Cuts the middle out of longer addresses: 17 characters become 8 + 1 + 6 = 15.
 */
const longest = 16;

/** "ZxBvJDuF…nrMTBp" */
export function shortenAddress(address: string): string {
  return address.length > longest ? `${address.slice(0, 8)}…${address.slice(-6)}` : address;
}
