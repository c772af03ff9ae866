import type { WalletDerivation } from '../lifecycle_wallet';

/**
 * What a restore asks for: one of the members, or null for no choice. Throws a `RangeError` for any other name.
 *
 *     derivationChoice({ path: 'preSplit' }, 'path', ['standard', 'preSplit'], 'bitcoin cash'); // 'preSplit'
 */
export function derivationChoice<Member extends string>(
  derivation: WalletDerivation | null | undefined,
  entry: string,
  members: readonly Member[],
  chain: string,
): Member | null {
  const name = derivation?.[entry] ?? null;
  const member = members.find((candidate) => candidate === name);
  if (name !== null && !member) {
    throw new RangeError(`${chain} derivation.${entry} "${name}" unknown`);
  }
  return member ?? null;
}
