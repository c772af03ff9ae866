import { expect, test } from 'vitest';
import { activityOf } from '../../testing/token_wallet_parts';
import { ether, oneEther, startEthereumWorld } from '../testing/ethereum_world';

test('older activity is in reach however short a page is, and its end is told', async () => {
  const { chain, walletWith } = await startEthereumWorld();
  const wallet = await walletWith({});
  const address = await wallet.getAddress();
  await chain.pay(address, oneEther);
  for (let payment = 0; payment < 10; payment += 1) {
    await chain.mine();
    await chain.pay(address, 1n); // Dust, which is left out.
  }
  await chain.mine();
  const page = (offset: number) => wallet.getTransfersPage({ limit: 10, offset });
  expect(await page(0)).toEqual({ transfers: [], hasOlder: true });
  expect(await page(10)).toMatchObject({ transfers: [{ amount: oneEther }], hasOlder: false });
});

test('a payment by a contract shows, and a list that fails is served as it last was', async () => {
  const { chain, clock, history, walletWith } = await startEthereumWorld();
  const wallet = await walletWith({});
  const usdt = '0xdAC17F958D2ee523a2206206994597C13D831ec7';
  await chain.payThrough(usdt, await wallet.getAddress(), oneEther);
  await chain.mine();
  history.faults = { tokentx: { status: 404 } };
  await expect(activityOf(wallet)).rejects.toThrow('Ethereum history is unavailable right now');
  history.faults = {};
  const shown = [{ amount: oneEther, assetId: ether.id }];
  expect(await activityOf(wallet)).toMatchObject(shown);
  history.faults = { txlist: { status: 404 }, tokentx: { status: 404 }, txlistinternal: { status: 404 } };
  clock.advance(3_000);
  expect(await activityOf(wallet)).toMatchObject(shown);
});

test('those who ask for a page at once share its reading', async () => {
  const { clock, history, walletWith } = await startEthereumWorld();
  const wallet = await walletWith({});
  await Promise.all([activityOf(wallet), activityOf(wallet)]);
  await activityOf(wallet);
  expect(history.requests).toHaveLength(3);
  clock.advance(3_000);
  await activityOf(wallet);
  expect(history.requests).toHaveLength(6);
});
