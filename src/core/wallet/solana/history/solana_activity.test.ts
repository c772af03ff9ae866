import { expect, test, vi } from 'vitest';
import { unusedSolanaAddress } from '../../../address/codecs/unused_solana_address';
import { activityOf } from '../../testing/token_wallet_parts';
import type { SolanaWallet } from '../solana_wallet';
import { oneSol, sol, startSolanaWorld, usdc } from '../testing/solana_world';

const patience = { timeout: 10_000, interval: 50 };

async function readAll(wallet: SolanaWallet) {
  const pages: bigint[][] = [];
  for (let hasOlder = true; hasOlder; ) {
    const page = await wallet.getTransfersPage({ limit: 10, offset: pages.length * 10 });
    pages.push(page.transfers.map(({ amount }) => amount));
    hasOlder = page.hasOlder;
  }
  return pages;
}

test.each([
  ['a node', false],
  ['the service that knows more', true],
])('%s gives every payment once, however much dust lies between them', async (_case, isService) => {
  const world = await startSolanaWorld();
  const { chain, helius, heliusUrl, walletWith } = world;
  const wallet = await walletWith({}, undefined, isService ? { proxyRpcUrl: heliusUrl } : {});
  const address = await wallet.getAddress();
  const amounts = Array.from({ length: 14 }, (_, place) => BigInt(place + 1) * 1_000_000n);
  for (const [place, amount] of amounts.entries()) {
    if (place === 7) {
      for (let count = 0; count < 160; count += 1) {
        chain.pay(address, 1n);
      }
    }
    chain.pay(address, amount);
  }
  const pages = await readAll(wallet);
  expect(pages.flat()).toEqual(amounts.toReversed());
  expect(helius.requests.includes('getTransactionsForAddress')).toBe(isService);
  world.settings.hidesDust = false;
  expect((await readAll(wallet)).flat()).toHaveLength(174);
});

test('a payment to oneself and a first token show what they cost', async () => {
  const { walletWith } = await startSolanaWorld();
  const wallet = await walletWith({ lamports: oneSol, dollars: 5_000_000n });
  const destination = await wallet.getAddress();
  const self = await wallet.buildRatePricedTransfer({ asset: sol, amount: 1_000n, destination });
  await self.commit();
  const order = { asset: usdc, amount: 2_000_000n, destination: unusedSolanaAddress() };
  const tokens = await wallet.buildRatePricedTransfer(order);
  await tokens.commit();
  const setup = tokens.sendTerms.accountSetup ?? 0n;
  await vi.waitFor(
    async () =>
      expect((await activityOf(wallet)).slice(0, 2)).toEqual([
        { amount: -2_000_000n, assetId: usdc.id, confirmations: 1, fee: tokens.fee + setup, purpose: null },
        { amount: 0n, assetId: sol.id, confirmations: 1, fee: self.fee, purpose: 'selfTransfer' },
      ]),
    patience,
  );
});

test('the last rows are there without a node, and older ones are called unavailable', async () => {
  const { chain, node, walletAt, walletWith } = await startSolanaWorld();
  const wallet = await walletWith({});
  for (let count = 1n; count <= 12n; count += 1n) {
    chain.pay(await wallet.getAddress(), count * oneSol);
  }
  await wallet.syncNow();
  await readAll(wallet);
  await wallet.close();
  await node.stop();
  const again = walletAt();
  await again.open();
  expect((await activityOf(again)).map(({ amount }) => amount / oneSol)).toEqual([
    12n,
    11n,
    10n,
    9n,
    8n,
    7n,
    6n,
    5n,
    4n,
    3n,
  ]);
  await expect(activityOf(again, 10)).rejects.toThrow('Solana history is unavailable right now');
  await node.start();
  expect(await activityOf(again, 10)).toHaveLength(2);
});

test('a node that knows only the last days takes no older payment away', async () => {
  const { chain, node, walletAt, walletWith } = await startSolanaWorld();
  const wallet = await walletWith({ lamports: oneSol });
  const before = await activityOf(wallet);
  expect(before).toHaveLength(1);
  await wallet.close();
  const again = walletAt();
  await again.open();
  await again.startSync();
  const { getSignaturesForAddress: list } = node.methods;
  node.methods.getSignaturesForAddress = () => [];
  expect(await activityOf(again)).toEqual(before);
  chain.pay(await again.getAddress(), 2n * oneSol);
  node.methods.getSignaturesForAddress = (params) => [list?.(params)].flat().slice(0, 1);
  await again.syncNow();
  expect(await activityOf(again)).toMatchObject([{ amount: 2n * oneSol }, { amount: oneSol }]);

  node.faults = { getSignaturesForAddress: { status: 503 } };
  await again.syncNow();
  expect(await again.getTransfersPage({ limit: 10, offset: 0 })).toMatchObject({
    transfers: [{}, {}],
    isOutdated: true,
  });
});

test('a node that lists nothing for a moment hides no older page', async () => {
  const { chain, node, walletWith } = await startSolanaWorld();
  const wallet = await walletWith({});
  for (let count = 1n; count <= 12n; count += 1n) {
    chain.pay(await wallet.getAddress(), count * oneSol);
  }
  await wallet.syncNow();
  expect(await activityOf(wallet)).toHaveLength(10);
  const list = node.methods.getSignaturesForAddress;
  node.methods.getSignaturesForAddress = () => [];
  await wallet.syncNow();
  expect(await activityOf(wallet)).toHaveLength(10);
  node.methods.getSignaturesForAddress = (params) => list?.(params);
  expect((await readAll(wallet)).flat()).toHaveLength(12);
});

test('a payment that was undone does not stay for good', async () => {
  const { chain, node, walletAt, walletWith } = await startSolanaWorld();
  const wallet = await walletWith({ lamports: oneSol });
  chain.pay(await wallet.getAddress(), 2n * oneSol);
  await wallet.syncNow();
  expect(await activityOf(wallet)).toHaveLength(2);
  await wallet.close();
  const list = node.methods.getSignaturesForAddress;
  node.methods.getSignaturesForAddress = (params) => [list?.(params)].flat().slice(1);
  const again = walletAt();
  await again.open();
  expect(await activityOf(again)).toMatchObject([{ amount: oneSol }]);
});

test('tokens that nobody looks after are shown by their own name, once the user wants to see them', async () => {
  const { chain, found, settings, walletWith } = await startSolanaWorld();
  const wallet = await walletWith({ lamports: oneSol });
  const contract = unusedSolanaAddress();
  const update = { updateAuthority: null, additionalMetadata: new Map() };
  const names = { mint: chain.stranger.address, name: 'Free money', symbol: 'FREE\n', uri: '' };
  chain.addToken(contract, {
    decimals: 3,
    extensions: [{ __kind: 'TokenMetadata', ...update, ...names }],
  });
  await chain.mint(contract, await wallet.getAddress(), 7n);
  await wallet.syncNow();
  expect(await activityOf(wallet)).toHaveLength(1);
  settings.hidesUnknownTokens = false;
  expect(await activityOf(wallet)).toMatchObject([{ amount: 7n, assetId: `solana:${contract}` }, {}]);
  expect(found).toMatchObject([{ ticker: 'FREE', name: 'Free money', decimals: 3 }]);
});
