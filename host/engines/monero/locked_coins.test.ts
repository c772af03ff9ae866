import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import type { KnownWallet } from './known_wallet';
import { MadeChain } from './testing/made_chain';
import { payTo } from './testing/made_transaction';
import { payee, seed } from './testing/restored_wallet';
import { createThreadFunctions } from './thread_functions';

const unlockTime = 4_000_000_000;
/** The library computes for seconds on a busy machine. */
const patience = { timeout: 10_000 };

let folder: string;

beforeAll(async () => {
  folder = await mkdtemp(join(tmpdir(), 'wallet-'));
});
afterAll(() => rm(folder, { recursive: true }));

test('a coin that somebody locked until a date neither locks the wallet nor breaks it', async () => {
  const chain = new MadeChain();
  const wallet = await payee(1);
  chain.grow(20, {
    transactions: [payTo(wallet, { amount: 500 }), payTo(wallet, { amount: 70, unlockTime })],
  });
  let known: Partial<KnownWallet> = {};
  let hasDaemon = true;
  const startThread = () =>
    createThreadFunctions(
      (news) => {
        known = { ...known, ...news };
      },
      () => {},
      async (path, body) => {
        if (!hasDaemon) {
          throw new Error('no daemon');
        }
        return chain.post(path, body);
      },
    );
  const place = { path: join(folder, 'wallet'), password: 'a password' };
  const thread = startThread();
  await thread.create(place, { seed, seedOffset: '', restoreHeight: 0 });
  await thread.connect('node.example:18081');
  thread.startRefresh();
  await expect.poll(() => known, patience).toMatchObject({ balance: 570n, unlockedBalance: 500n });
  thread.pauseRefresh();

  // By then the library has forgotten what time it was told, and nobody tells it anew.
  const later = vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 60_000);
  hasDaemon = false;
  await thread.keep([], []);
  expect(known).toMatchObject({ balance: 570n, unlockedBalance: 500n });
  hasDaemon = true;
  chain.grow(10, { transactions: [payTo(wallet, { amount: 8 })] });
  thread.startRefresh();
  await expect
    .poll(() => known, patience)
    .toMatchObject({ balance: 578n, unlockedBalance: 508n, height: 31 });
  thread.pauseRefresh();
  expect(await thread.store()).toBe(true);

  await startThread().open(place);
  expect(known).toMatchObject({ balance: 578n, unlockedBalance: 508n, error: '' });
  later.mockReturnValue(1_000 * (unlockTime + 1));
  await startThread().open(place);
  expect(known).toMatchObject({ unlockedBalance: 578n });
});
