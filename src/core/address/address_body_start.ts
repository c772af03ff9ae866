/** Where an address begins after its chain prefix: 12 in "bitcoincash:qr…", 0 without a prefix. */
export function addressBodyStart(address: string): number {
  return /^[A-Za-z]+:/.exec(address)?.[0].length ?? 0;
}
