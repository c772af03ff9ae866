import { beforeAll, expect, test } from 'vitest';
import { buildForTests } from '../../children/build_for_tests';
import { blocksPath } from './daemon_paths';
import { MadeChain } from './testing/made_chain';
import { payTo } from './testing/made_transaction';
import { payee, scanSlowly, startScan } from './testing/restored_wallet';

const fee = 30_000_000;

beforeAll(async () => {
  // Threads that look for blocks lie beside the module that a process was started with.
  process.argv[1] = `${await buildForTests()}/main.js`;
}, 60_000);

test.each([
  { scan: 'short', more: 30 },
  { scan: 'long', more: 130 },
])(
  'a waiting payment counts also when a $scan scan had to make way before the coin that it spends',
  async ({ more }) => {
    const chain = new MadeChain();
    const wallet = await payee(1);
    chain.grow(70, { transactions: [payTo(wallet, { amount: 70e9 })] });
    chain.grow(more, { transactions: [payTo(wallet, { amount: 500e9 })] });
    const coins = await (await scanSlowly(chain)).getOutputs();
    const spends = coins.filter((coin) => coin.getAmount() === BigInt(500e9));
    chain.waiting = [payTo(wallet, { amount: 500e9 - fee, spends })];
    chain.perAnswer = 10;

    let answersLeft = 4;
    let heightBetween = 0;
    chain.onAsked = (path) => {
      if (path !== blocksPath) {
        return;
      }
      answersLeft -= 1;
      if (answersLeft === 0) {
        void scan.scanned.between(async (library) => {
          heightBetween = await library.getHeight();
        });
      }
    };
    chain.poolAskedAt.length = 0;
    const scan = await startScan(chain);
    await expect.poll(() => scan.known.synchronized, { timeout: 25_000 }).toBe(true);
    expect(heightBetween).toBeLessThan(70);
    expect(scan.known.balance).toBe(BigInt(570e9 - fee));
    expect(Math.min(...chain.poolAskedAt)).toBeGreaterThan(90);
    scan.scanned.pauseRefresh();
  },
);
