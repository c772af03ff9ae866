import type { AddressRules } from './address_rules';

/** Whether two ways of writing lead to the same account of the chain that the rules are of. */
export function sameAddress({ canonical }: AddressRules, one: string, other: string): boolean {
  if (one === other) {
    return true; // Also on a test network, whose addresses the rules refuse.
  }
  const address = canonical(one);
  return address !== null && address === canonical(other);
}
