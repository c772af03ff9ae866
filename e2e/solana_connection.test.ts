import { expect, test } from 'vitest';
import { startServer } from '../practice/servers/start_server';
import { SolanaNode } from '../practice/solana/solana_node';
import { startSolana } from '../practice/solana/start_solana';
import { pullDown } from './driver/pull_down';
import { readyPin } from './driver/ready_folder';
import { startApp } from './driver/start_app';

test('payments go on showing at once after live updates broke off, and at another node after the first one died', async () => {
  const { chain, node, settings } = await startSolana();
  const next = await startServer(new SolanaNode(null, chain));
  // Only the first one is known as fast.
  next.delayMs = 300;
  const app = await startApp({
    wallets: ['solana'],
    settings: { ...settings, SOL_NODES: `${node.url} ${next.url}` },
    width: 360,
  });
  await app.enterPin(readyPin);
  const address = await app.addressOf('Solana');
  // The wallet waits for 5 s before it tries again.
  const listens = () => expect.poll(() => node.updates?.addresses, { timeout: 30_000 }).toContain(address);
  /** Pays right after the wallet has asked by itself. It does so again in half a minute: sooner it has to be told. */
  const payUnasked = async ({ requests }: SolanaNode, lamports: bigint) => {
    const reads = () => requests.filter((method) => method === 'getAccountInfo').length;
    const before = reads();
    await app.advanceClock(30_000);
    await expect.poll(reads, { interval: 20 }).toBeGreaterThan(before);
    chain.pay(address, lamports);
    await app.key('incoming_payment_done').tap({ timeout: 20_000 });
  };
  await listens();
  node.updates?.break();
  await expect.poll(() => node.updates?.addresses).toEqual([]);
  await listens();
  await payUnasked(node, 500_000_000n);

  await node.stop();
  // Three attempts in a row have to fail, which takes a minute if nobody hurries it.
  const hurry = async () => {
    await pullDown(app);
    return next.updates?.addresses;
  };
  await expect.poll(hurry, { timeout: 20_000, interval: 500 }).toContain(address);
  await payUnasked(next, 250_000_000n);
  await app.shows('home_assets', '0.75 SOL');
});
