/** Transparent addresses can't receive a memo. Those of test networks count too. */
export function isTransparentZcashAddress(address: string): boolean {
  return /^(t1|t3|tm|t2|tex1|textest1)/i.test(address);
}
