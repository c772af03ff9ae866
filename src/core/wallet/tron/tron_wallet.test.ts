import { expect, test } from 'vitest';
import { unusedTronAddress } from '../../address/codecs/unused_tron_address';
import { WalletClosedException } from '../../error/exceptions';
import { Node } from '../node';
import { SyncedSyncStatus } from '../sync_status';
import { activityOf, totalOf } from '../testing/token_wallet_parts';
import { trx } from './stage_tron_transfer';
import { oneDollar, oneTrx, startTronWorld, usdt } from './testing/tron_world';

test('two wallets pay each other TRX and dollars, each payment with one fee', async () => {
  const world = await startTronWorld();
  const wallet = await world.walletWith({ sun: 100n * oneTrx, dollars: 50n * oneDollar });
  const friend = await world.walletWith({}, '/support/wallet_2');
  const destination = await friend.getAddress();
  expect([await totalOf(wallet), await totalOf(wallet, usdt)]).toEqual([100n * oneTrx, 50n * oneDollar]);
  expect([wallet.isAccountActivated, friend.isAccountActivated]).toEqual([true, false]);

  const dollars = await wallet.buildRatePricedTransfer({ amount: 20n * oneDollar, asset: usdt, destination });
  expect(dollars.feeCeiling).toBeGreaterThan(dollars.fee);
  expect(await dollars.commit()).toBe(dollars.id);
  const sent = { amount: -20n * oneDollar, assetId: usdt.id, purpose: null };
  expect((await activityOf(wallet))[0]).toEqual({ ...sent, confirmations: 0, fee: dollars.fee });
  await world.mine([wallet, friend]);
  const rows = await activityOf(wallet);
  expect(rows).toHaveLength(3);
  expect(rows[0]).toMatchObject({ ...sent, confirmations: 1 });
  const fee = rows[0]?.fee ?? 0n;
  expect(await totalOf(wallet)).toBe(100n * oneTrx - fee);
  expect(await totalOf(friend, usdt)).toBe(20n * oneDollar);

  const sweep = await wallet.buildRatePricedTransfer({ amount: 0n, asset: trx, destination, sweep: true });
  expect(sweep.fee).toBe(1_100_000n); // It opens the friend's account.
  await sweep.commit();
  await world.mine([wallet, friend]);
  expect([await totalOf(wallet), await totalOf(friend)]).toEqual([0n, sweep.amount]);
  expect(await activityOf(friend)).toEqual([
    { amount: sweep.amount, assetId: trx.id, confirmations: 1, fee: null, purpose: null },
    { amount: 20n * oneDollar, assetId: usdt.id, confirmations: 2, fee: null, purpose: null },
  ]);
});

test('a restored wallet has the account that other wallets show', async () => {
  const { files, walletAt } = await startTronWorld();
  const seed =
    'ABANDON  abandon abandon abandon abandon abandon abandon abandon abandon abandon abandon\nAbout';
  const wallet = walletAt();
  await expect(wallet.restore({ seed: seed.replace('About', 'zoo'), passphrase: '' })).rejects.toThrow(
    'That recovery phrase is not a valid TRON (BIP39) phrase',
  );
  expect(await files.exists('/support/wallet_1')).toBe(false);
  await wallet.restore({ seed, passphrase: '' });
  expect(await wallet.getAddress()).toBe('TUEZSdKsoDHQMeZwihtdoBiN46zxhGWYdH');
  expect(await wallet.getRestoreInfo()).toBe(seed.toLowerCase().replace(/\s+/g, ' '));
  expect((await wallet.getKeyMaterial()).derivation).toBe("BIP44 · m/44'/195'/0'/0/0");
  await wallet.close();
  await expect(wallet.getBalances()).rejects.toEqual(
    new WalletClosedException('TRON wallet operation attempted before open() or after close()'),
  );
});

test.each([
  ['is on another chain', { isOnWrongChain: true }],
  ['stands still', { standsStill: true }],
])('a node that %s is left', async (_, trouble) => {
  const { clock, mine, node, otherUrls, startNode, walletWith } = await startTronWorld();
  const wallet = await walletWith({ sun: oneTrx });
  const next = await startNode();
  otherUrls.push(next.url);
  Object.assign(node, trouble);
  await wallet.connectToNode(new Node({ address: node.url, state: 'disconnected' }));
  await wallet.syncNow();
  clock.advance(60_000);
  await wallet.syncNow();
  expect(next.requests).toEqual([]);
  await mine([wallet]);
  await wallet.syncNow();
  await wallet.syncNow();
  expect(next.requests).not.toEqual([]);
  expect(wallet.currentSyncStatus).toBeInstanceOf(SyncedSyncStatus);
});

test('what a node does not tell stays as it was', async () => {
  const { node, walletWith } = await startTronWorld();
  const wallet = await walletWith({ sun: oneTrx, dollars: 5n });
  node.methods['/wallet/triggerconstantcontract'] = () => ({ result: { message: '4f4b' } });
  await wallet.syncNow();
  const nonsense = [{ message: 'Log in to use this network' }, { balance: -1 }, { balance: 'much' }];
  for (const answer of nonsense) {
    node.methods['/wallet/getaccount'] = () => answer;
    await wallet.syncNow();
    expect([await totalOf(wallet), await totalOf(wallet, usdt)]).toEqual([oneTrx, 5n]);
  }
});

test("the node tells what there is of the chain's own tokens", async () => {
  const { node, walletWith } = await startTronWorld();
  const wallet = await walletWith({ sun: oneTrx });
  node.methods['/wallet/getaccount'] = () => ({ assetV2: [{ key: '1002000', value: 12 }] });
  expect([await wallet.trc10Balance('1002000'), await wallet.trc10Balance('1002001')]).toEqual([12n, 0n]);
});

test('after a restart nobody is told of no dollars because a node is too busy to look', async () => {
  const { node, walletAt, walletWith } = await startTronWorld();
  await (await walletWith({ sun: oneTrx, dollars: 5n })).close();
  const call = '/wallet/triggerconstantcontract';
  node.faults = { [call]: { status: 503 } };
  const wallet = walletAt();
  await wallet.open();
  await wallet.startSync();
  await expect(wallet.getBalances()).rejects.toMatchObject({ status: 503 });
  node.faults = {};
  const message = Buffer.from("CPU timeout for 'PUSH1' operation executing").toString('hex');
  node.methods[call] = () => ({ result: { code: 'OTHER_ERROR', message } });
  await expect(wallet.getBalances()).rejects.toThrow('CPU timeout');
  delete node.methods[call];
  // A look that began before still fails.
  await expect.poll(() => totalOf(wallet, usdt).catch(() => null)).toBe(5n);
});

test('a token that came with other decimals than its contract has is not paid', async () => {
  const { node, walletWith } = await startTronWorld();
  const wallet = await walletWith({ sun: 100n * oneTrx });
  node.methods['/wallet/triggerconstantcontract'] = () => ({
    result: { result: true },
    constant_result: ['7'.padStart(64, '0')],
  });
  const asset = usdt.copyWith({ id: `tron:${unusedTronAddress()}`, ticker: 'OWN', decimals: 9 });
  const destination = unusedTronAddress();
  await expect(wallet.buildRatePricedTransfer({ amount: 7n, asset, destination })).rejects.toThrow(
    'OWN has 7 decimals on chain, not 9',
  );
});
