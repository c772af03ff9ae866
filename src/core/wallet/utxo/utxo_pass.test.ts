import { expect, test } from 'vitest';
import { ConnectingSyncStatus, FailedSyncStatus, ScanningSyncStatus, SyncedSyncStatus } from '../sync_status';
import { activityOf, balanceOf, chainNames, startChainWorld } from './testing/chain_world';

test.each(chainNames)('%s: a server that has gone over to the other chain is left at once', async (name) => {
  const world = await startChainWorld(name);
  const wallet = await world.walletWith(50_000n);
  const good = await world.startNode();
  world.otherUrls.push(good.url);
  const statuses: unknown[] = [];
  wallet.syncStatus.listen((status) => statuses.push(status));
  world.server.isOnWrongChain = true;
  await wallet.syncNow();
  const { displayName } = wallet.coin;
  expect(statuses.filter((status) => status instanceof FailedSyncStatus)).toMatchObject([
    { lastError: `${world.server.address} isn't a ${displayName} node.` },
  ]);
  expect(wallet.currentSyncStatus).toBeInstanceOf(SyncedSyncStatus);
  expect(await balanceOf(wallet)).toEqual([50_000n, 50_000n]);
});

test.each(chainNames)(
  '%s: what a server tells after it has gone over to the other chain is not shown',
  async (name) => {
    const world = await startChainWorld(name);
    const wallet = await world.walletWith(50_000n);
    const { server } = world;
    const { 'blockchain.headers.subscribe': tip } = server.methods;
    server.methods['blockchain.headers.subscribe'] = (params) => {
      const answer = tip?.(params);
      server.isOnWrongChain = true; // The wallet has asked already.
      return answer;
    };
    await wallet.syncNow();
    expect(await balanceOf(wallet)).toEqual([50_000n, 50_000n]);
    expect(wallet.currentSyncStatus).toBeInstanceOf(FailedSyncStatus);
  },
);

test.each(chainNames)('%s: what a server makes up or has forgotten is not believed', async (name) => {
  const world = await startChainWorld(name);
  const wallet = await world.walletWith(50_000n);
  const address = await wallet.getAddress();
  const before = await activityOf(wallet);
  world.server.lie = 'histories';
  await wallet.rescan();
  await wallet.syncNow();
  world.server.lie = 'transactions';
  world.chain.pay(address, 1_000n);
  await wallet.syncNow();
  world.server.lie = null;
  world.server.blocksBehind = 5;
  await wallet.syncNow();
  expect(wallet.currentSyncStatus).toBeInstanceOf(FailedSyncStatus);
  expect(await activityOf(wallet)).toEqual(before);
  expect(await wallet.getAddress()).toBe(address);

  world.server.blocksBehind = 0;
  await wallet.syncNow();
  expect((await balanceOf(wallet))[0]).toBe(51_000n);
});

test.each(chainNames)(
  '%s: one server that has forgotten old payments is left, and when others know none either, there are none',
  async (name) => {
    const { chain, otherUrls, server, startNode, walletWith } = await startChainWorld(name);
    const wallet = await walletWith(50_000n);
    for (let block = 0; block < 6; block += 1) {
      chain.mine();
    }
    await wallet.syncNow();
    const good = await startNode();
    const forgets = { 'blockchain.scripthash.subscribe': () => null };
    Object.assign(server.methods, forgets);
    const look = async () => {
      await wallet.syncNow();
      return (await balanceOf(wallet))[0];
    };
    otherUrls.push(good.url);
    expect([await look(), await look(), await look()]).toEqual([50_000n, 50_000n, 50_000n]);
    expect([wallet.nodeUrl, wallet.currentSyncStatus]).toEqual([good.url, expect.any(SyncedSyncStatus)]);
    Object.assign(good.methods, forgets);
    expect([await look(), await look(), await look(), await look()]).toEqual([50_000n, 50_000n, 50_000n, 0n]);
  },
);

test.each(chainNames)(
  '%s: after a server that makes up blocks the next one is believed at once',
  async (name) => {
    const world = await startChainWorld(name);
    const wallet = await world.walletWith(50_000n);
    world.server.blocksBehind = -1_000;
    await wallet.syncNow();
    expect(await activityOf(wallet)).toMatchObject([{ confirmations: 1_001 }]);
    world.server.blocksBehind = 0;
    world.chain.pay(await wallet.getAddress(), 1_000n);
    await wallet.syncNow();
    expect(await activityOf(wallet)).toMatchObject([{ confirmations: 0 }, { confirmations: 1 }]);
  },
);

test.each(chainNames)(
  '%s: blocks without anything for the wallet show, and write nothing once its payments are old',
  async (name) => {
    const world = await startChainWorld(name);
    const wallet = await world.walletWith(50_000n);
    const written = async () => {
      const files = [world.statePath, `${world.statePath}-wal`];
      return Promise.all(
        files.map(async (file) => (await world.files.exists(file)) && world.files.readBytes(file)),
      );
    };
    for (let block = 0; block < 6; block += 1) {
      world.chain.mine();
    }
    await wallet.syncNow();
    const before = await written();
    world.chain.mine();
    await wallet.syncNow();
    expect(await activityOf(wallet)).toMatchObject([{ confirmations: 8 }]);
    expect(await written()).toEqual(before);
    world.chain.pay(await wallet.getAddress(), 1_000n);
    await wallet.syncNow();
    expect(await written()).not.toEqual(before);
  },
);

test('a payment that comes while a history is read, and is then forgotten, does not stay', async () => {
  const { chain, server, walletWith } = await startChainWorld('bitcoin');
  const wallet = await walletWith(50_000n);
  const address = await wallet.getAddress();
  const { 'blockchain.scripthash.get_history': read } = server.methods;
  let isFirst = true;
  server.methods['blockchain.scripthash.get_history'] = (params) => {
    if (isFirst) {
      isFirst = false;
      chain.pay(address, 2_000n);
    }
    return read?.(params);
  };
  chain.pay(address, 1_000n);
  chain.mine();
  await wallet.syncNow();
  chain.forgetUnconfirmed();
  await wallet.syncNow();
  expect((await balanceOf(wallet))[0]).toBe(51_000n);
});

test('a payment that became final in many blocks at once is final after a kill', async () => {
  const world = await startChainWorld('bitcoin');
  const wallet = await world.walletWith(50_000n);
  for (let block = 0; block < 9; block += 1) {
    world.chain.mine();
  }
  await wallet.syncNow();
  expect(await activityOf(wallet)).toMatchObject([{ confirmations: 10 }]);
  await world.killApp();
  const again = world.walletAt();
  await again.open();
  const [payment] = await activityOf(again);
  expect(payment?.confirmations).toBeGreaterThanOrEqual(6);
});

test.each(
  chainNames.flatMap((name) =>
    [{ longestArray: 0 }, { longestArray: 7 }, { largestAnswer: 6_000 }].map((limits) => ({ name, limits })),
  ),
)('$name: a wallet syncs at a server that takes only $limits', async ({ limits, name }) => {
  const world = await startChainWorld(name);
  Object.assign(world.server, limits);
  const wallet = await world.walletWith();
  const address = await wallet.getAddress();
  for (let payment = 0; payment < 40; payment += 1) {
    world.chain.pay(address, 1_000n);
  }
  await wallet.syncNow();
  expect(await balanceOf(wallet)).toEqual([40_000n, expect.any(BigInt)]);
});

test.each(chainNames)('%s: nobody is told "nothing" before a scan got to its end', async (name) => {
  const world = await startChainWorld(name);
  const wallet = await world.walletWith(50_000n);
  await wallet.close();
  await world.files.delete(world.statePath);

  const again = world.walletAt();
  await again.open();
  const statuses: unknown[] = [];
  again.syncStatus.listen((status) => statuses.push(status.constructor));
  world.server.breaks = { method: 'blockchain.scripthash.get_history', when: 'asked' };
  await again.startSync();
  await expect(balanceOf(again)).rejects.toThrow('No node has told yet');
  await expect(activityOf(again)).rejects.toThrow('No node has told yet');

  expect(statuses).toEqual([ScanningSyncStatus, ConnectingSyncStatus]);

  world.server.breaks = null;
  world.server.delayMs = 50;
  world.server.requests.length = 0;
  const synced = again.syncNow();
  const seen = Promise.all([balanceOf(again), activityOf(again)]);
  await expect.poll(() => world.server.requests).toContain('blockchain.scripthash.get_history');
  await again.pauseSync(); // What was read so far is worth nothing.
  await again.resumeSync();
  expect(await seen).toEqual([[50_000n, 50_000n], [expect.objectContaining({ amount: 50_000n })]]);
  await synced;
});

test.each(chainNames)(
  '%s: news arrive by themselves, and a block that vanishes takes them back',
  async (name) => {
    const world = await startChainWorld(name);
    const wallet = await world.walletWith();
    const confirmations = async () => (await activityOf(wallet)).map((row) => row.confirmations);
    world.chain.pay(await wallet.getAddress(), 50_000n);
    await expect.poll(confirmations, { timeout: 5_000 }).toEqual([0]);
    world.chain.mine();
    await wallet.syncNow();
    expect(await confirmations()).toEqual([1]);
    world.chain.replaceBlocks(1);
    await wallet.syncNow();
    expect(await confirmations()).toEqual([0]);
    world.chain.forgetUnconfirmed();
    await wallet.syncNow();
    expect(await confirmations()).toEqual([]);
  },
);

test.each(chainNames)('%s: an address that a file makes up is never given out', async (name) => {
  const world = await startChainWorld(name);
  const wallet = await world.walletWith(50_000n);
  const address = await wallet.getAddress();
  await wallet.close();
  await world.changeState(address, await world.strangersAddress());

  const again = world.walletAt();
  await again.open();
  await again.startSync(); // This pass works on what the file said.
  expect(await again.getAddress()).not.toBe(await world.strangersAddress());
  expect(await balanceOf(again)).toEqual([50_000n, 50_000n]);
  expect(await again.getAddress()).toBe(address);
});

test.each(chainNames)(
  '%s: side files full of rubbish cost a scan, and late writes reach none',
  async (name) => {
    const world = await startChainWorld(name);
    const wallet = await world.walletWith(50_000n);
    const file = world.statePath;
    world.server.delayMs = 100;
    world.chain.mine();
    const late = wallet.syncNow();
    await wallet.close();
    await world.files.writeText(file, 'rubbish');
    await late;
    expect(await world.files.readText(file)).toBe('rubbish');

    world.server.delayMs = 0;
    const again = world.walletAt();
    await again.open();
    await again.startSync();
    expect(await balanceOf(again)).toEqual([50_000n, 50_000n]);
    expect((await world.files.list('/support')).map(({ name: entry }) => entry)).toEqual(
      expect.not.arrayContaining([expect.stringContaining('damaged')]),
    );
  },
);
