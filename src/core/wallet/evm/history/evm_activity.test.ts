import { expect, test } from 'vitest';
import { jsonMember } from '../../../utils/json_member';
import type { JsonObject } from '../../../utils/json_object';
import { writeJson } from '../../../utils/write_json';
import { activityOf } from '../../testing/token_wallet_parts';
import { ether, oneEther, startEthereumWorld, usdt } from '../testing/ethereum_world';

test('pages follow each other by time, though each list of the indexer has its own', async () => {
  const { chain, mine, walletWith } = await startEthereumWorld();
  const wallet = await walletWith({});
  const address = await wallet.getAddress();
  const paid: bigint[] = [];
  for (let payment = 1n; payment <= 36n; payment += 1n) {
    // Ether is older than nearly all tokens, which fill some pages of their own list.
    const isEther = payment <= 12n || payment === 30n;
    const amount = payment * 10n ** 15n;
    await (isEther ? chain.pay(address, amount) : chain.mint(usdt.contract ?? '', address, amount));
    await chain.mine();
    paid.unshift(amount);
  }
  await mine(wallet);
  const shown: bigint[] = [];
  for (let offset = 0, hasOlder = true; hasOlder; offset += 10) {
    const page = await wallet.getTransfersPage({ limit: 10, offset });
    shown.push(...page.transfers.map(({ amount }) => amount));
    hasOlder = page.hasOlder;
  }
  expect(shown).toEqual(paid);
});

test('older activity is in reach however much of it is left out, and its end is told', async () => {
  const { chain, walletWith } = await startEthereumWorld();
  const wallet = await walletWith({});
  const address = await wallet.getAddress();
  await chain.pay(address, oneEther);
  for (let payment = 0; payment < 70; payment += 1) {
    await chain.mine();
    await chain.pay(address, 1n); // Dust.
  }
  await chain.mine();
  const page = (offset: number) => wallet.getTransfersPage({ limit: 10, offset });
  expect(await page(0)).toMatchObject({ transfers: [], hasOlder: true });
  expect(await page(10)).toMatchObject({ transfers: [{ amount: oneEther }], hasOlder: false });
});

test('a payment by a contract shows, and a list that fails is served as it last was, and said to be old', async () => {
  const { chain, clock, history, walletWith } = await startEthereumWorld();
  const wallet = await walletWith({});
  await chain.payThrough(usdt.contract ?? '', await wallet.getAddress(), oneEther);
  await chain.mine();
  history.faults = { tokentx: { status: 404 } };
  await expect(activityOf(wallet)).rejects.toThrow('Ethereum history is unavailable right now');
  history.faults = {};
  const shown = [{ amount: oneEther, assetId: ether.id }];
  expect(await activityOf(wallet)).toMatchObject(shown);
  for (const lists of [['txlist', 'tokentx', 'txlistinternal'], ['txlistinternal']]) {
    history.faults = Object.fromEntries(lists.map((list) => [list, { status: 404 }]));
    clock.advance(3_000);
    const old = await wallet.getTransfersPage({ limit: 10, offset: 0 });
    expect(old).toMatchObject({ transfers: shown, isOutdated: true });
  }
});

test('payments by contracts that nobody tells keep no other row back', async () => {
  const { chain, clock, history, mine, walletWith } = await startEthereumWorld();
  const wallet = await walletWith({});
  const address = await wallet.getAddress();
  await chain.pay(address, oneEther);
  for (let payment = 1n; payment <= 11n; payment += 1n) {
    await chain.mine();
    await chain.payThrough(usdt.contract ?? '', address, payment * 10n ** 15n);
  }
  await mine(wallet);
  history.faults = { txlistinternal: { status: 404 } };
  expect(await activityOf(wallet)).toMatchObject([{ amount: oneEther }]);
  history.faults = {};
  clock.advance(3_000);
  expect(await activityOf(wallet)).toHaveLength(10);
  expect(await activityOf(wallet, 10)).toMatchObject([{}, { amount: oneEther }]);
});

test('a payment that the indexer also lists in an undone block shows once', async () => {
  const { chain, history, walletWith } = await startEthereumWorld();
  const wallet = await walletWith({ wei: oneEther });
  const question = { address: await wallet.getAddress(), action: 'txlist', page: '1', offset: '10' };
  const answer = await chain.indexer.answer(new URLSearchParams(question));
  const [record] = jsonMember(answer, 'result') as [JsonObject];
  const undone = { ...record, blockNumber: `${Number(record.blockNumber) - 1}`, timeStamp: '1' };
  const body = writeJson({ status: '1', message: 'OK', result: [record, undone] });
  history.faults = { txlist: { status: 200, body } };
  expect(await activityOf(wallet)).toMatchObject([{ amount: oneEther }]);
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
