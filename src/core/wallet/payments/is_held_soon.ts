import { delay } from '#/toolkit/timers';

const pauses = [0, 500, 1_500];

/**
 * Whether a node has a payment that was refused. Behind one address are many machines: one has taken it, another refuses it,
 * and a third hears of it a little later.
 */
export async function isHeldSoon(isHeld: () => Promise<boolean>): Promise<boolean> {
  for (const pause of pauses) {
    await delay(pause);
    if (await isHeld()) {
      return true;
    }
  }
  return false;
}
