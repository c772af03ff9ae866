/** No token has as many units. Some write less than the largest number there is. */
const effectivelyUnlimitedFloor = 2n ** 96n - 1n;

export function isEffectivelyUnlimitedAllowance(allowance: bigint): boolean {
  return allowance >= effectivelyUnlimitedFloor;
}
