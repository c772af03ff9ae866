import { beforeAll, expect, test } from 'vitest';
import { buildForTests } from '../../children/build_for_tests';
import { MadeChain } from './testing/made_chain';
import { payTo } from './testing/made_transaction';
import { payee, startScan } from './testing/restored_wallet';

/** The library computes for seconds on a busy machine. */
const patience = { timeout: 25_000 };

beforeAll(async () => {
  // Threads that look for blocks lie beside the module that a process was started with.
  process.argv[1] = `${await buildForTests()}/main.js`;
}, 60_000);

test.each([
  { case: 'few', blocks: 8 },
  { case: 'many', blocks: 300 },
])('among $case blocks, no payment to a high address is missed', async ({ blocks }) => {
  const chain = new MadeChain();
  const wallet = await payee(701);
  chain.grow(1);
  const scan = await startScan(chain);
  await expect.poll(() => scan.known.synchronized, patience).toBe(true);
  // The first that is not looked out for.
  chain.grow(1, { transactions: [payTo(wallet, { amount: 50_000, address: 200 })] });
  scan.scanned.lookAgain();
  await expect.poll(() => scan.known, patience).toMatchObject({ height: chain.height, balance: 50_000n });
  // Each of them widens what is looked out for, so that the next one counts.
  chain.grow(1, { transactions: [payTo(wallet, { amount: 1, address: 350 })] });
  chain.grow(1, {
    transactions: [payTo(wallet, { amount: 20, address: 450 }), payTo(wallet, { amount: 300, address: 640 })],
  });
  chain.grow(blocks, { transactions: [payTo(wallet, { amount: 4_000, address: 700 })] });
  scan.scanned.lookAgain();
  await expect.poll(() => scan.known, patience).toMatchObject({ height: chain.height, balance: 54_321n });
  scan.scanned.pauseRefresh();
});
