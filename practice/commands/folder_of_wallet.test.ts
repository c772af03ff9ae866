/*
 * Checks for Zano and Zcash that coins are paid only to an address that a wallet in the configured
 * data folder has. Each case starts two hosts with folders of their own and switches RIVEVIR_DATA
 * between them. The hosts stop when their test finishes.
 */
import { join } from 'node:path';
import { afterEach, expect, onTestFinished, test, vi } from 'vitest';
import { startPracticeHost as startZanoHost } from '../../host/engines/zano/testing/practice_host';
import { startPracticeHost as startZcashHost } from '../../host/engines/zcash/testing/practice_host';
import { zanoPractice } from './zano_practice';
import { zcashPractice } from './zcash_practice';

// Without this the last folder would stay set for the next case.
afterEach(() => vi.unstubAllEnvs());

async function zanoWallet() {
  const { createWallet, dataFolder, stop } = await startZanoHost();
  onTestFinished(stop);
  return { dataFolder, address: (await createWallet('wallet')).address };
}

async function zcashWallet(accountIndex: number) {
  const { dataFolder, openWallet, stop } = await startZcashHost();
  onTestFinished(stop);
  return { dataFolder, address: (await openWallet('wallet', accountIndex)).transparent };
}

test.each([
  ['Zano', zanoPractice, zanoWallet],
  ['Zcash', zcashPractice, zcashWallet],
])('coins of %s go to wallets of the folder alone, which a refusal names', async (_name, chain, start) => {
  const { address, dataFolder } = await start(0);
  const other = await start(1);
  const order = { address, amount: '5', details: [] };
  vi.stubEnv('RIVEVIR_DATA', dataFolder);
  // Both orders have to succeed first, which shows that the later refusals come from the folder
  // and not from the order.
  await chain.fund(order);
  await chain.pay(order);
  // One folder has another wallet, the other doesn't exist. Both have to give the same refusal.
  for (const folder of [other.dataFolder, join(other.dataFolder, 'nothing')]) {
    vi.stubEnv('RIVEVIR_DATA', folder);
    await expect(chain.fund(order)).rejects.toThrow(`No wallet in ${folder} has this address`);
    await expect(chain.pay(order)).rejects.toThrow('RIVEVIR_DATA');
  }
});
