import { expect, test, vi } from 'vitest';
import { RpcError } from '../../../../practice/servers/json_rpc';
import phraseAccounts from '../../bip39/testing/phrase_accounts.json';
import { WalletException } from '../../error/exceptions';
import { FailedSyncStatus, SyncedSyncStatus } from '../sync_status';
import { totalOf } from '../testing/token_wallet_parts';
import { oneSol, sol, startSolanaWorld, usdc } from './testing/solana_world';

const patience = { timeout: 5_000, interval: 50 };
const {
  passphrase,
  phrase: seed,
  solana,
} = phraseAccounts[0] ?? { passphrase: '', phrase: '', solana: null };

test('two wallets pay each other SOL and tokens, and see it without being asked', async () => {
  const { walletWith } = await startSolanaWorld();
  const alice = await walletWith({ lamports: oneSol, dollars: 25_000_000n });
  const bob = await walletWith({}, '/support/wallet_2');
  expect([await totalOf(alice), await totalOf(alice, usdc)]).toEqual([oneSol, 25_000_000n]);
  expect([alice.isAccountActivated, bob.isAccountActivated]).toEqual([true, false]);
  const order = { destination: await bob.getAddress() };
  const payment = await alice.buildRatePricedTransfer({ ...order, asset: sol, amount: oneSol / 4n });
  await payment.commit();
  await vi.waitFor(async () => expect(await totalOf(bob)).toBe(oneSol / 4n), patience);
  const tokens = await alice.buildRatePricedTransfer({ ...order, asset: usdc, amount: 5_000_000n });
  expect(tokens.sendTerms.accountSetup).toBeGreaterThan(0n);
  await tokens.commit();
  await vi.waitFor(async () => expect(await totalOf(bob, usdc)).toBe(5_000_000n), patience);
  const back = await bob.buildRatePricedTransfer({
    asset: usdc,
    amount: 1_000_000n,
    destination: await alice.getAddress(),
  });
  expect(back.sendTerms.accountSetup).toBeNull();
  await back.commit();
  await vi.waitFor(async () => expect(await totalOf(alice, usdc)).toBe(21_000_000n), patience);
});

test('a restore takes the account that has the money, or the one that a backup names', async () => {
  const { chain, files, node, otherUrls, startNode, walletAt } = await startSolanaWorld();
  const restored = async (path: string, derivation?: object) => {
    const wallet = walletAt(`/support/${path}`);
    await wallet.restore({ seed: ` ${seed.toUpperCase()} `, passphrase, derivation: derivation as never });
    return wallet.getAddress();
  };
  expect(await restored('a')).toBe(solana?.standard.address);
  chain.pay(solana?.trust.address ?? '', oneSol);
  expect(await restored('b')).toBe(solana?.trust.address);
  await node.stop();
  otherUrls.push((await startNode()).url);
  expect(await restored('f')).toBe(solana?.trust.address);
  expect(await restored('d', { path: "m/44'/501'/0'" })).toBe(solana?.trust.address);
  await expect(restored('e', { path: 'm' })).rejects.toThrow(WalletException);
  await expect(walletAt('/support/e').restore({ seed: 'abandon', passphrase })).rejects.toThrow(
    'That recovery phrase is not a valid Solana (BIP39) phrase',
  );
  expect(await files.exists('/support/e')).toBe(false);
  const again = walletAt('/support/b');
  await again.open();
  expect(await again.getKeyMaterial()).toMatchObject({
    seed,
    derivation: "m/44'/501'/0' (Trust Wallet, Ledger)",
  });
});

test('a wallet that is restored while no node answers has no address until one tells where its money lies', async () => {
  const { chain, node, walletAt } = await startSolanaWorld();
  await node.stop();
  const restored = walletAt();
  await restored.restore({ seed, passphrase });
  await restored.store();
  await restored.close();

  const found = walletAt();
  await found.open();
  await found.startSync();
  await found.syncNow();
  await expect(found.getAddress()).rejects.toThrow('No node has told yet');
  await expect(found.getBalances()).rejects.toThrow('No node has told yet');
  expect(found.whatBecameOf('a swap')).toEqual({ kind: 'leaving', txId: '' });
  chain.pay(solana?.trust.address ?? '', oneSol);
  await node.start();
  await found.syncNow();
  expect([await found.getAddress(), await totalOf(found)]).toEqual([solana?.trust.address, oneSol]);
  await found.close();
  // What comes to the other path later changes nothing.
  chain.pay(solana?.standard.address ?? '', 2n * oneSol);
  const again = walletAt();
  await again.open();
  await again.startSync();
  await again.syncNow();
  expect([await again.getAddress(), await totalOf(again)]).toEqual([solana?.trust.address, oneSol]);
});

test('a node that keeps no history gives a restored wallet its account all the same, unless the next one knows more', async () => {
  const { chain, node, otherUrls, startNode, walletAt } = await startSolanaWorld();
  const { standard, trust } = solana ?? { standard: { address: '' }, trust: { address: '' } };
  node.methods.getSignaturesForAddress = () => {
    throw new RpcError(-32_011, 'Transaction history is not available from this node');
  };
  const restored = async (path: string) => {
    const wallet = walletAt(`/support/${path}`);
    await wallet.restore({ seed, passphrase });
    return wallet.getAddress();
  };
  expect(await restored('a')).toBe(standard.address);
  const other = await startNode();
  other.methods.getSignaturesForAddress = (params) => (`${params}`.startsWith(trust.address) ? [{}] : []);
  otherUrls.push(other.url);
  expect(await restored('b')).toBe(trust.address);
  chain.pay(trust.address, oneSol);
  expect(await restored('c')).toBe(trust.address);
});

test('a node of another network is left at once', async () => {
  const { node, otherUrls, startNode, walletAt } = await startSolanaWorld();
  const statuses: string[] = [];
  node.isOnWrongChain = true;
  const other = await startNode();
  otherUrls.push(other.url);
  const wallet = walletAt();
  await wallet.generate();
  wallet.syncStatus.listen((status) => {
    statuses.push(status instanceof FailedSyncStatus ? `${status.lastError}` : status.constructor.name);
  });
  await wallet.startSync();
  await vi.waitUntil(() => wallet.currentSyncStatus instanceof SyncedSyncStatus, patience);
  expect(statuses.slice(0, 3)).toEqual([
    `${node.address} isn't a Solana node.`,
    'ConnectingSyncStatus',
    'SyncedSyncStatus',
  ]);
  const address = await wallet.getAddress();
  await vi.waitFor(() => expect(other.updates?.addresses).toContain(address), patience);

  Object.assign(node, { isOnWrongChain: false });
  otherUrls.push(node.url);
  other.isOnWrongChain = true; // While the wallet is at it.
  await wallet.syncNow();
  expect(wallet.nodeUrl).toBe(node.url);
});

test('an added token is looked for at the next look at the balance', async () => {
  const { chain, settings, walletWith } = await startSolanaWorld();
  settings.tokens = [];
  const wallet = await walletWith({ dollars: 7_000_000n });
  expect(await totalOf(wallet, usdc)).toBeUndefined();
  settings.tokens = [usdc];
  expect(await totalOf(wallet, usdc)).toBe(0n);
  await vi.waitFor(async () => expect(await totalOf(wallet, usdc)).toBe(7_000_000n), patience);
  await expect(wallet.describeTokenContract(chain.stranger.address)).resolves.toMatchObject({
    isToken: false,
  });
  expect(await wallet.describeTokenContract(usdc.contract ?? '')).toMatchObject({
    isToken: true,
    decimals: 6,
  });
});

test('what a pass found while the wallet went into the background is told when it is back', async () => {
  const { chain, files, walletWith } = await startSolanaWorld();
  const wallet = await walletWith({ lamports: oneSol });
  const write = files.writeText.bind(files);
  vi.spyOn(files, 'writeText').mockImplementationOnce(async (...file) => {
    await wallet.pauseSync();
    await write(...file);
  });
  chain.pay(await wallet.getAddress(), oneSol);
  await wallet.syncNow();
  const told: unknown[] = [];
  wallet.syncStatus.listen((status) => told.push(status));
  await wallet.resumeSync();
  await vi.waitUntil(() => told.length > 0, patience);
  expect(told).toEqual([SyncedSyncStatus.withNews]);
});

test('a search for tokens that the background cut short is made again', async () => {
  const { node, walletAt } = await startSolanaWorld();
  const wallet = walletAt();
  await wallet.generate();
  const { getAccountInfo } = node.methods;
  node.methods.getAccountInfo = (params) => {
    void wallet.pauseSync();
    return getAccountInfo?.(params);
  };
  await wallet.startSync();
  await vi.waitUntil(() => node.requests.includes('getAccountInfo'), patience);
  Object.assign(node.methods, { getAccountInfo });
  node.requests.length = 0;
  await wallet.resumeSync();
  await vi.waitUntil(() => wallet.hasSyncedThisSession, patience);
  expect(node.requests).toContain('getTokenAccountsByOwner');
});

test('an opened wallet shows its last figures at once, and a damaged state costs nothing', async () => {
  const { files, node, walletAt, walletWith } = await startSolanaWorld();
  const wallet = await walletWith({ lamports: oneSol, dollars: 7_000_000n });
  await wallet.close();
  await node.stop();
  const offline = walletAt();
  await offline.open();
  expect([await totalOf(offline), await totalOf(offline, usdc)]).toEqual([oneSol, 7_000_000n]);
  await offline.close();
  await node.start();
  const path = '/support/wallet_1.sol.json';
  const text = await files.readText(path);
  for (const damaged of [
    text.slice(0, -9),
    text.replace('"v":1', '"v":2'),
    text.replace('"pending"', '"x"'),
  ]) {
    await files.writeText(path, damaged);
    const again = walletAt();
    await again.open();
    await again.startSync();
    expect(await totalOf(again)).toBe(oneSol);
    await again.close();
  }
});
