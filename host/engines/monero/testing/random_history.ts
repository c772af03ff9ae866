import { expect } from 'vitest';
import type { DaemonPost } from '../daemon_post';
import { describeWallet, type RunningScan, scanSlowly } from './restored_wallet';

export const addressCount = 301;
export const random = (below: number) => Math.floor(Math.random() * below);
export const pick = <T>(items: readonly T[]): T => items[random(items.length)] as T;

/** Wallets look out for payments to the next 200 addresses. */
export function randomAddresses(): () => number {
  let highest = 0;
  return () => {
    const address = random(Math.min(addressCount, highest + 190));
    highest = Math.max(highest, address);
    return address;
  };
}

export async function expectSameAsSlowScan(
  { scanned, known, troubles }: RunningScan,
  chain: { readonly post: DaemonPost },
  height: number,
): Promise<void> {
  await expect
    .poll(() => {
      scanned.lookAgain();
      return known;
    })
    .toMatchObject({ height, synchronized: true });
  scanned.pauseRefresh();
  const found = await scanned.between(describeWallet);
  expect(troubles).toEqual([]);
  expect(found).toEqual(await describeWallet(await scanSlowly(chain, addressCount)));
}
