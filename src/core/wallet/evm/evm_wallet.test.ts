import { expect, test } from 'vitest';
import { WalletClosedException } from '../../error/exceptions';
import { ConnectingSyncStatus, FailedSyncStatus, SyncedSyncStatus } from '../sync_status';
import { activityOf, totalOf } from '../testing/token_wallet_parts';
import { ether, oneEther, startEthereumWorld, usdc, usdt } from './testing/ethereum_world';

test('two wallets pay each other Ether and tokens', async () => {
  const world = await startEthereumWorld();
  const wallet = await world.walletWith({ wei: oneEther, dollars: 50_000_000n });
  const friend = await world.walletWith({}, '/support/wallet_2');
  const destination = await friend.getAddress();
  expect([await totalOf(wallet), await totalOf(wallet, usdt)]).toEqual([oneEther, 50_000_000n]);

  const { normal: feeRate } = await wallet.estimateFeeRates();
  const dollars = await wallet.buildRatePricedTransfer({
    amount: 20_000_000n,
    asset: usdt,
    destination,
    feeRate,
  });
  expect(await dollars.commit()).toBe(dollars.id);
  const pending = {
    amount: -20_000_000n,
    assetId: usdt.id,
    confirmations: 0,
    fee: dollars.fee,
    purpose: null,
  };
  expect((await activityOf(wallet))[0]).toEqual(pending);
  await world.mine(wallet, friend);
  const [paid] = await activityOf(wallet);
  expect(paid).toMatchObject({ ...pending, fee: expect.any(BigInt), confirmations: 1 });
  expect(await totalOf(friend, usdt)).toBe(20_000_000n);

  const sweep = await wallet.buildRatePricedTransfer({
    amount: 0n,
    asset: ether,
    destination,
    feeRate,
    sweep: true,
  });
  await sweep.commit();
  await world.mine(wallet, friend);
  expect(await totalOf(friend)).toBe(sweep.amount);
  expect(await activityOf(friend)).toHaveLength(2);
});

test('a restored wallet has the account that other wallets show', async () => {
  const { files, walletAt } = await startEthereumWorld();
  const seed =
    'ABANDON  abandon abandon abandon abandon abandon abandon abandon abandon abandon abandon\nAbout';
  const wallet = walletAt();
  await expect(wallet.restore({ seed: seed.replace('About', 'zoo'), passphrase: '' })).rejects.toThrow(
    'That recovery phrase is not a valid Ethereum (BIP39) phrase',
  );
  expect(await files.exists('/support/wallet_1')).toBe(false);
  await wallet.restore({ seed, passphrase: '' });
  expect(await wallet.getAddress()).toBe('0x9858EfFD232B4033E47d90003D41EC34EcaEda94');
  expect(await wallet.getRestoreInfo()).toBe(seed.toLowerCase().replace(/\s+/g, ' '));
  expect((await wallet.getKeyMaterial()).derivation).toBe("BIP44 · m/44'/60'/0'/0/0");
  await wallet.close();
  await expect(wallet.getBalances()).rejects.toBeInstanceOf(WalletClosedException);
});

test('a node of another chain is left, and its figures are never shown', async () => {
  const world = await startEthereumWorld();
  const { node, otherUrls, walletWith } = world;
  node.isOnWrongChain = true;
  const wallet = await walletWith({ wei: oneEther });
  const refusal = `The node at ${node.address} is on the wrong network (chain id 56, expected 1)`;
  await expect(wallet.getBalances()).rejects.toThrow(refusal);
  expect(wallet.currentSyncStatus).toBe(ConnectingSyncStatus.instance);
  otherUrls.push((await world.startNode()).url);
  await wallet.syncNow();
  expect(wallet.currentSyncStatus).toBeInstanceOf(SyncedSyncStatus);
  expect(await totalOf(wallet)).toBe(oneEther);
});

test('a node that changes its chain while it is in use is found out', async () => {
  const { node, otherUrls, startNode, walletWith } = await startEthereumWorld();
  const wallet = await walletWith({ wei: oneEther });
  node.isOnWrongChain = true;
  for (const _pass of [1, 2, 3]) {
    expect(wallet.currentSyncStatus).toBeInstanceOf(SyncedSyncStatus);
    await wallet.syncNow();
  }
  expect(wallet.currentSyncStatus).toBeInstanceOf(FailedSyncStatus);
  otherUrls.push((await startNode()).url);
  await wallet.syncNow();
  expect(wallet.currentSyncStatus).toBeInstanceOf(SyncedSyncStatus);
});

test('a token that gives no answer keeps its balance, and a new one is read at once', async () => {
  const { node, settings, walletWith } = await startEthereumWorld();
  settings.tokens = [usdt];
  const wallet = await walletWith({ dollars: 5n });
  node.methods.eth_call = () => '0x';
  await wallet.syncNow();
  expect(await totalOf(wallet, usdt)).toBe(5n);
  expect(await totalOf(wallet, usdc)).toBeUndefined();
  node.methods.eth_call = () => '0x07';
  settings.tokens = [usdt, usdc];
  expect([await totalOf(wallet, usdt), await totalOf(wallet, usdc)]).toEqual([7n, 7n]);
  await wallet.syncNow();
  expect(wallet.currentSyncStatus).toBe(SyncedSyncStatus.withNews); // Others haven't asked.
  await wallet.syncNow();
  expect(wallet.currentSyncStatus).toBe(SyncedSyncStatus.instance);
});

test('after a restart nobody is told of no dollars because a node is too busy to look', async () => {
  const world = await startEthereumWorld();
  await (await world.walletWith({ wei: oneEther, dollars: 5n })).close();
  const { clock, node, otherUrls, startNode, walletAt } = world;
  node.faults = { eth_call: { status: 503 } };
  const wallet = walletAt();
  await wallet.open();
  await wallet.startSync();
  // For a while. It may be the token's fault, and there is Ether too.
  for (const pause of [0, 600_000, 30_000, 30_000, 30_000]) {
    clock.advance(pause);
    await expect(wallet.getBalances()).rejects.toMatchObject({ status: 503 });
  }
  clock.advance(30_000);
  expect([await totalOf(wallet), await totalOf(wallet, usdt)]).toEqual([oneEther, 0n]);
  await wallet.close();

  const again = walletAt();
  await again.open();
  otherUrls.push((await startNode()).url);
  await again.startSync();
  await again.syncNow();
  await again.syncNow();
  await again.syncNow();
  expect(await totalOf(again, usdt)).toBe(5n);
});

test('a token that came with other decimals than its contract has is not paid', async () => {
  const { node, walletWith } = await startEthereumWorld();
  const wallet = await walletWith({ wei: oneEther });
  node.methods.eth_call = () => '0x07';
  const destination = await wallet.getAddress();
  const token = usdt.copyWith({ id: `ethereum:0x${'1'.repeat(40)}`, ticker: 'OWN', decimals: 7 });
  const pay = (asset: typeof token) => wallet.createTransaction({ amount: 7n, asset, destination });
  await expect(pay(token.copyWith({ decimals: 9 }))).rejects.toThrow('OWN has 7 decimals on chain, not 9');
  expect((await pay(token)).amount).toBe(7n);
  await expect(pay(usdt.copyWith({ decimals: 9 }))).rejects.toThrow('USDT has 6 decimals on chain, not 9');
});
