import { expect, test } from 'vitest';
import { RestoreDiscoveryException } from '../../error/restore_discovery';
import {
  activityOf,
  balanceOf,
  buildPayment,
  type ChainName,
  chainNames,
  startChainWorld,
} from './testing/chain_world';

test.each(chainNames)('%s: a new wallet is paid, sends a part and then the rest', async (name) => {
  const world = await startChainWorld(name);
  const { chain } = world;
  const [wallet, friend] = [world.walletAt(), world.walletAt('/support/wallet_2')];
  await wallet.generate();
  await friend.generate();
  await wallet.startSync();
  const address = await wallet.getAddress();
  chain.pay(address, 100_000n);
  await wallet.syncNow();
  expect(await activityOf(wallet)).toEqual([{ amount: 100_000n, confirmations: 0, fee: null }]);
  expect(await wallet.getAddress()).not.toBe(address);
  chain.mine(2);
  await wallet.syncNow();
  expect(await balanceOf(wallet)).toEqual([100_000n, 100_000n]);

  const part = await buildPayment(wallet, await friend.getAddress(), 30_000n);
  expect(await part.commit()).toBe(part.id);
  const left = 70_000n - part.fee;
  expect(await balanceOf(wallet)).toEqual([left, left]);
  const rest = await buildPayment(wallet, await friend.getAddress(), 'all');
  expect(rest.amount).toBe(left - rest.fee);
  await rest.commit();
  expect(await balanceOf(wallet)).toEqual([0n, 0n]);

  chain.mine();
  await friend.startSync();
  await Promise.all([friend.syncNow(), wallet.syncNow()]);
  const arrived = 30_000n + rest.amount;
  expect(await balanceOf(friend)).toEqual([arrived, arrived]);
  expect(await activityOf(wallet)).toHaveLength(3);
  expect(await activityOf(wallet)).toEqual(
    expect.arrayContaining([
      { amount: 100_000n, confirmations: 3, fee: null },
      { amount: -30_000n, confirmations: 1, fee: part.fee },
      { amount: -rest.amount, confirmations: 1, fee: rest.fee },
    ]),
  );
});

const paths: readonly (readonly [ChainName, Record<string, string>])[] = [
  ['bitcoin', { scriptType: 'bip84' }],
  ['bitcoin', { scriptType: 'bip49' }],
  ['bitcoin', { scriptType: 'bip44' }],
  ['bitcoinCash', { path: 'standard' }],
  ['bitcoinCash', { path: 'preSplit' }],
];

test.each(paths)(
  '%s: a wallet of %j is found again by its phrase and spends all its coins',
  async (name, derivation) => {
    const world = await startChainWorld(name);
    const phrase = {
      seed: '  Legal WINNER thank year wave sausage worth useful legal winner thank yellow',
      passphrase: 'a passphrase',
    };
    const first = world.walletAt();
    await first.restore({ ...phrase, derivation });
    await first.startSync();
    // Enough signatures for some to be longer than planned, if nobody looked after that.
    for (let count = 0; count < 22; count += 1) {
      world.chain.pay(await first.getAddress(), 10_000n);
      await first.syncNow();
    }
    world.chain.mine();
    await first.syncNow();

    const found = world.walletAt('/support/wallet_2');
    await found.restore(phrase);
    expect(await balanceOf(found)).toEqual([220_000n, 220_000n]);
    expect(await activityOf(found)).toEqual(await activityOf(first));
    const { hasOlder, transfers } = await found.getTransfersPage({ limit: 10, offset: 20 });
    expect([transfers.length, hasOlder]).toEqual([2, false]);
    expect(await found.getAddress()).toBe(await first.getAddress());
    expect((await found.getKeyMaterial()).derivation).toBe((await first.getKeyMaterial()).derivation);

    const sweep = await buildPayment(found, await world.strangersAddress(), 'all');
    expect(await sweep.commit()).toBe(sweep.id);
  },
);

test.each([paths[1], paths[4]] as typeof paths)(
  '%s: a restore whose server is down finds %j at another one',
  async (name, derivation) => {
    const { chain, otherUrls, server, startNode, walletAt } = await startChainWorld(name);
    const phrase = { seed: 'legal winner thank year wave sausage worth useful legal winner thank yellow' };
    const first = walletAt();
    await first.restore({ ...phrase, passphrase: '', derivation });
    chain.pay(await first.getAddress(), 10_000n);
    chain.mine();
    await server.stop();
    otherUrls.push((await startNode()).url);
    const found = walletAt('/support/wallet_2');
    await found.restore({ ...phrase, passphrase: '' });
    expect(await balanceOf(found)).toEqual([10_000n, 10_000n]);
  },
);

test('a restore is refused before it writes anything', async () => {
  const world = await startChainWorld('bitcoin');
  const seed = 'legal winner thank year wave sausage worth useful legal winner thank yellow';
  const restore = (restored: object) => world.walletAt().restore({ seed, passphrase: '', ...restored });
  await expect(restore({ seed: `${seed} zoo` })).rejects.toThrow('not a valid Bitcoin (BIP39) phrase');
  await expect(restore({ derivation: { scriptType: 'bip86' } })).rejects.toThrow(
    'bitcoin derivation.scriptType "bip86" unknown',
  );
  await world.server.stop();
  await expect(restore({})).rejects.toBeInstanceOf(RestoreDiscoveryException);
  expect(await world.files.list('/support')).toEqual([]);
});

test.each(['preSplit', 'standard'])(
  'Bitcoin Cash that is restored while no server answers has no address until one tells of its %s path',
  async (path) => {
    const { chain, server, walletAt } = await startChainWorld('bitcoinCash');
    const seed = 'legal winner thank year wave sausage worth useful legal winner thank yellow';
    const first = walletAt();
    await first.restore({ seed, passphrase: 'TREZOR', derivation: { path } });
    const address = await first.getAddress();
    if (path === 'preSplit') {
      chain.pay(address, 10_000n);
      chain.mine();
    }
    await server.stop();
    const restored = walletAt('/support/wallet_2');
    await restored.restore({ seed, passphrase: 'TREZOR' });
    await restored.store();
    await restored.close();

    const found = walletAt('/support/wallet_2');
    await found.open();
    await found.startSync();
    await found.syncNow();
    await expect(found.getAddress()).rejects.toThrow('No node has told yet');
    expect((await found.getKeyMaterial()).derivation).toBe(null);
    await server.start();
    await found.syncNow();
    expect(await balanceOf(found)).toEqual(path === 'preSplit' ? [10_000n, 10_000n] : [0n, 0n]);
    const next = await found.getAddress();
    expect(next === address).toBe(path === 'standard');
    await found.close();
    await server.stop();
    const again = walletAt('/support/wallet_2');
    await again.open();
    expect(await again.getAddress()).toBe(next);
  },
);
