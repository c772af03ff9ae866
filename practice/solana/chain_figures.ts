export const firstSlot = 400_000_000;
/** Some slots pass without a block, so the two numbers are far apart by now. */
export const slotsWithoutBlock = 21_000_000;
export const slotsPerEpoch = 432_000;
/** In blocks. */
export const blockhashLifetime = 150;

export function epochAt(slot: number): number {
  return Math.floor(slot / slotsPerEpoch);
}
