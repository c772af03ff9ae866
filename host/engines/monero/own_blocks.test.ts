import type { Worker } from 'node:worker_threads';
import { ed25519 } from '@noble/curves/ed25519.js';
import type { MoneroOutputWallet } from 'monero-ts';
import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { HttpFailure } from '#/platform/http/http_client';
import { buildForTests } from '../../children/build_for_tests';
import { blocksPath } from './daemon_paths';
import { MadeChain } from './testing/made_chain';
import { MadeWallet, payTo, strangeOutput, transactionKey } from './testing/made_transaction';
import { describeWallet, payee, scanSlowly, startScan } from './testing/restored_wallet';

/** The library computes for seconds on a busy machine. */
const patience = { timeout: 25_000 };
const threads: Worker[] = [];
vi.mock('node:worker_threads', async (load) => {
  const module = await load<typeof import('node:worker_threads')>();
  return {
    ...module,
    Worker: class extends module.Worker {
      constructor(...values: ConstructorParameters<typeof Worker>) {
        super(...values);
        threads.push(this);
      }
    },
  };
});

const stranger = new MadeWallet('07'.padEnd(64, '0'), [ed25519.Point.BASE.toHex()]);
let wallet: MadeWallet;
let chain: MadeChain;

/**
 * Payments of all kinds, from before 2022 and after. Many of these coins are spent in the very next block, and some of them
 * without change.
 */
function makeChain(coins: readonly MoneroOutputWallet[]): MadeChain {
  const made = new MadeChain();
  made.perAnswer = 20;
  for (let payment = 0; payment < 40; payment += 1) {
    const amount = 100 + payment;
    const isTagged = payment % 4 < 2;
    const kind = { isTagged, hasKeyEach: payment % 5 === 0 };
    made.grow(1 + (payment % 2), {
      transactions: [payTo(wallet, { amount, address: (payment * 7) % 40, ...kind })],
      reward: [
        strangeOutput(payment, isTagged),
        wallet.output(transactionKey(0), 1, 5, payment % 2, isTagged),
      ],
    });
    const spends = coins.filter((coin) => payment % 3 > 0 && coin.getAmount() === BigInt(amount));
    const next = payTo(payment % 2 ? wallet : stranger, { amount: 1_000 + amount, spends });
    made.grow(1 + ((payment * payment) % 19), { transactions: spends.length > 0 ? [next] : [] });
  }
  made.grow(30);
  return made;
}

beforeAll(async () => {
  process.argv[1] = `${await buildForTests()}/main.js`;
  wallet = await payee(200);
  chain = makeChain(await (await scanSlowly(makeChain([]))).getOutputs());
}, 60_000);
beforeEach(() => {
  threads.length = 0;
  chain.onAsked = () => {};
});

test('a wallet that is led from one of its blocks to the next has all that others find', async () => {
  // Much time passes, so that the scan is saved on its way, and the library asks its daemon again how high the chain is.
  let now = Date.now();
  const clock = vi.spyOn(Date, 'now').mockImplementation(() => now);
  chain.onAsked = (path) => {
    now += path === blocksPath ? 3_000 : 0;
  };
  const scan = await startScan(chain);
  await expect.poll(() => scan.known.synchronized, patience).toBe(true);
  clock.mockRestore();
  const heights = scan.heights;
  scan.scanned.pauseRefresh();
  expect(scan.troubles).toEqual([]);
  const found = await scan.scanned.between(describeWallet);
  expect(found).toEqual(await describeWallet(await scanSlowly(chain)));
  expect(heights).toEqual([...heights].sort((a, b) => a - b));
});

test.each(['at once', 'in the middle'])('the usual scan goes on when a thread dies %s', async (moment) => {
  let answersLeft = moment === 'at once' ? 1 : 4;
  chain.onAsked = (path) => {
    if (path === blocksPath) {
      answersLeft -= 1;
      if (answersLeft === 0) {
        void threads[0]?.terminate();
      }
    }
  };
  const scan = await startScan(chain);
  await expect.poll(() => scan.known.synchronized, patience).toBe(true);
  scan.scanned.pauseRefresh();
  expect(scan.known.error).toBe('');
  expect(scan.troubles).toHaveLength(1);
  const found = await scan.scanned.between(describeWallet);
  expect(found).toEqual(await describeWallet(await scanSlowly(chain)));
});

test('the usual scan goes on when a thread never answers', async () => {
  const startTimer = globalThis.setTimeout;
  const impatient = (action: () => void, delayMs: number) =>
    startTimer(action, delayMs === 3 * 60_000 ? 500 : delayMs);
  const timers = vi.spyOn(globalThis, 'setTimeout').mockImplementation(impatient as typeof setTimeout);
  chain.onAsked = () => {
    for (const thread of threads.slice(0, 1)) {
      thread.postMessage = () => {};
    }
  };
  const scan = await startScan(chain);
  await expect.poll(() => scan.known.synchronized, patience).toBe(true);
  timers.mockRestore();
  scan.scanned.pauseRefresh();
  expect(scan.troubles).toHaveLength(1);
  const found = await scan.scanned.between(describeWallet);
  expect(found).toEqual(await describeWallet(await scanSlowly(chain)));
});

test('a wallet makes way while its daemon is slow, and goes on from there', async () => {
  const slow = Promise.withResolvers<void>();
  const scan = await startScan({
    async post(path, body) {
      await (path === blocksPath && slow.promise);
      return chain.post(path, body);
    },
  });
  await expect.poll(() => threads.length, patience).toBeGreaterThan(0);
  const looked = threads.length;
  expect(await scan.scanned.between((library) => library.getHeight())).toBe(1);
  slow.resolve();
  await expect.poll(() => scan.known.synchronized, patience).toBe(true);
  expect(threads).toHaveLength(looked);
  scan.scanned.pauseRefresh();
});

test('a coin that was found between two quick scans is seen to be spent', async () => {
  const long = new MadeChain();
  long.perAnswer = 20;
  long.grow(290);
  long.grow(10, { transactions: [payTo(wallet, { amount: 9 })] });
  const spends = await (await scanSlowly(long)).getOutputs();
  // So late that the rest is too short for another quick scan.
  let answersLeft = 15;
  long.onAsked = (path) => {
    answersLeft -= path === blocksPath ? 1 : 0;
    if (answersLeft === 0) {
      void scan.scanned.between(async () => {});
    }
  };
  const scan = await startScan(long);
  await expect.poll(() => scan.known, patience).toMatchObject({ synchronized: true, balance: 9n });
  long.grow(20);
  long.grow(130, { transactions: [payTo(stranger, { amount: 8, spends })] });
  scan.scanned.lookAgain();
  await expect.poll(() => scan.known.height, patience).toBe(long.height);
  scan.scanned.pauseRefresh();
  expect(await scan.scanned.between((library) => library.getBalance())).toBe(0n);
});

test.each([
  { trouble: 'lost', question: 'hard_fork_info' },
  { trouble: 'busy', question: 'start_height' },
])('a daemon that is $trouble for a moment ends no quick scan', async ({ trouble, question }) => {
  let hasFailed = false;
  const scan = await startScan({
    async post(path, body) {
      if (Buffer.from(body).includes(question) && !hasFailed) {
        hasFailed = true;
        if (trouble === 'busy') {
          return { status: 503, body: Buffer.from('<html>Come back later.</html>') };
        }
        throw new HttpFailure('connectionError', 'it is gone');
      }
      return chain.post(path, body);
    },
  });
  await expect
    .poll(() => {
      scan.scanned.lookAgain();
      return scan.known.synchronized;
    }, patience)
    .toBe(true);
  scan.scanned.pauseRefresh();
  expect([hasFailed, scan.troubles]).toEqual([true, []]);
});
