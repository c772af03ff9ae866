import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, onTestFinished, test, vi } from 'vitest';
import { Ledger } from '../zano/ledger';

test('time makes blocks until they are held, and then only those come that are mined', async () => {
  vi.useFakeTimers({ toFake: ['Date'] });
  const folder = await mkdtemp(join(tmpdir(), 'wallet-ledger-'));
  onTestFinished(async () => {
    vi.useRealTimers();
    await rm(folder, { recursive: true });
  });
  const ledger = new Ledger(join(folder, 'ledger'));
  const ofAnotherProcess = new Ledger(join(folder, 'ledger'));
  const first = await ledger.height();
  const afterTenMinutes = () => {
    vi.setSystemTime(Date.now() + 600_000);
    return Promise.all([ledger, ofAnotherProcess].map((one) => one.height()));
  };

  expect(await afterTenMinutes()).toEqual([first + 10, first + 10]);
  await ledger.holdBlocks();
  expect(await afterTenMinutes()).toEqual([first + 10, first + 10]);
  await ledger.mine(3);
  expect(await afterTenMinutes()).toEqual([first + 13, first + 13]);
});
