/*
 * Starts a local chain for a coin, puts a funded wallet on it and hands back both, with a `mine`
 * that adds blocks and lets the wallet catch up. The tests can thus pay from different coins in
 * the same way. Most of the setup comes from the world of each chain; the Zcash wallet is put
 * together here from its engines, and the two Bitcoin-like coins share `onCoinChain`.
 */
import { onTestFinished, vi } from 'vitest';
import type { CoinName } from '#/core/coins/coin_type';
import { startEthereumWorld } from '#/core/wallet/evm/testing/ethereum_world';
import type { LifecycleWallet } from '#/core/wallet/lifecycle_wallet';
import { oneSol, startSolanaWorld } from '#/core/wallet/solana/testing/solana_world';
import { SyncedSyncStatus } from '#/core/wallet/sync_status';
import { startKillableApp } from '#/core/wallet/testing/killable_app';
import { oneTrx, startTronWorld } from '#/core/wallet/tron/testing/tron_world';
import { startChainWorld } from '#/core/wallet/utxo/testing/chain_world';
import type { WalletEngineOps } from '#/core/wallet/wallet_capabilities';
import { oneZano, startZanoWorld } from '#/core/wallet/zano/testing/zano_world';
import { SaplingParams } from '#/core/wallet/zcash/sapling_params';
import { ZcashCore } from '#/core/wallet/zcash/zcash_core';
import { ZcashEngines } from '#/core/wallet/zcash/zcash_engines';
import { ZcashWallet } from '#/core/wallet/zcash/zcash_wallet';
import { createFakeDevice } from '#/platform/fake_device';
import { Ledger as ZcashLedger } from '../../../../host/engines/zcash/ledger';
import { ledgerPath as zcashLedgerPath } from '../../../../host/engines/zcash/ledger_path';
import { createAppPaths } from '../../../../host/storage/app_paths';
import type { ContractChain } from '../../../../practice/services/contract_chain';
import type { PayingChain } from '../../../../practice/services/paying_chain';
import { ZanoPayer } from '../../../../practice/zano/zano_payer';
import { ZcashPayer } from '../../../../practice/zcash/zcash_payer';

export type PayingWallet = LifecycleWallet & WalletEngineOps;

/** A wallet with coins, on a local chain. */
interface SwappingWallet<Chain extends PayingChain = PayingChain> {
  readonly wallet: PayingWallet;
  readonly chain: Chain;
  /** New blocks, of which the wallet knows. Default: one. */
  readonly mine: (count?: number) => Promise<void>;
}

/**
 * Functions, so a chain starts only when its entry is called. `satisfies` checks the names against
 * the known coins but keeps the type of each entry, so the chains of `ethereum` and `tron` still
 * offer their contract calls.
 */
export const swappingWallets = {
  bitcoin: () => onCoinChain('bitcoin'),
  bitcoinCash: () => onCoinChain('bitcoinCash'),

  async ethereum(): Promise<SwappingWallet<PayingChain & ContractChain>> {
    const { chain, mine, walletWith } = await startEthereumWorld();
    // One ether, which also has to cover the fees.
    const wallet = await walletWith({ wei: 10n ** 18n });
    return { wallet, chain, mine: () => mine(wallet) };
  },

  async tron(): Promise<SwappingWallet<PayingChain & ContractChain>> {
    const { chain, mine, walletWith } = await startTronWorld();
    const wallet = await walletWith({ sun: 10_000n * oneTrx });
    return { wallet, chain, mine: (count) => mine([wallet], count) };
  },

  async solana(): Promise<SwappingWallet> {
    const { chain, walletWith } = await startSolanaWorld();
    const wallet = await walletWith({ lamports: 100n * oneSol });
    return {
      wallet,
      chain,
      // The blocks come first: a sync before them would leave the wallet at the old height when
      // `mine` resolves.
      async mine(count = 1) {
        chain.mine(count);
        await wallet.syncNow();
      },
    };
  },

  async zano(): Promise<SwappingWallet> {
    const { fund, ledger, sync, walletAt } = await startZanoWorld();
    const wallet = walletAt();
    // The wallet has no address to fund until it is generated.
    await wallet.generate();
    // Ten separate amounts of 100 coins, 1,000 in all, instead of a single sum, so that one
    // payment need not tie up the whole balance.
    await fund(await wallet.getAddress(), ...Array(10).fill(100n * oneZano));
    await sync(wallet);
    return {
      wallet,
      chain: new ZanoPayer(ledger),
      async mine(count = 1) {
        await ledger.mine(count);
        await sync(wallet);
      },
    };
  },

  async zcash(): Promise<SwappingWallet> {
    const { host, services } = await startKillableApp();
    // Resolved in the data folder of the host just started, so payments and blocks made here go to
    // the ledger at that host's own path.
    const ledger = new ZcashLedger(createAppPaths(host.dataFolder).resolve(zcashLedgerPath));
    // Real time, although `http` and `jobs` come from a fake device: the wallet syncs in the
    // background, and no test moves a clock for it.
    const clock = { now: () => Date.now(), elapsed: () => performance.now() };
    const { engines, files } = services;
    const { http, jobs } = createFakeDevice();
    const zcashEngines = new ZcashEngines(engines, files.folders.applicationSupport);
    const params = new SaplingParams(zcashEngines, { files, http, paramFiles: [] });
    const wallet = new ZcashWallet(
      { path: '/support/wallet_1', password: 'a password' },
      {
        core: new ZcashCore(zcashEngines, jobs, params),
        clock,
        files,
        nodeUrl: 'https://node.test:443',
        nodeFailover: async () => null,
      },
    );
    // Registered before the first step that can fail, so the wallet is closed even when funding or
    // syncing throws.
    onTestFinished(() => wallet.close());
    const chain = new ZcashPayer(ledger);
    await wallet.generate();
    // 100 coins at 8 decimals. The payment is made before the blocks are mined, so that they can
    // include it, and the sync starts after both.
    await chain.pay(await wallet.getAddress(), 100n * 10n ** 8n);
    await ledger.mine(20);
    await wallet.startSync();
    // The start of a sync is not its end. The wallet is handed over only once it reports that it
    // is synced; if that takes too long, `waitUntil` throws and the setup fails.
    await vi.waitUntil(() => wallet.currentSyncStatus instanceof SyncedSyncStatus);
    return {
      wallet,
      chain,
      async mine(count = 1) {
        await ledger.mine(count);
        await wallet.syncNow();
      },
    };
  },
} satisfies Partial<Record<CoinName, () => Promise<SwappingWallet>>>;

/**
 * The name picks the chain, and all else is the same for both: one coin of 10 ** 8 units, and a
 * `mine` that syncs after the blocks.
 */
async function onCoinChain(name: 'bitcoin' | 'bitcoinCash'): Promise<SwappingWallet> {
  const { chain, walletWith } = await startChainWorld(name);
  const wallet = await walletWith(10n ** 8n);
  return {
    wallet,
    chain,
    async mine(count = 1) {
      chain.mine(count);
      await wallet.syncNow();
    },
  };
}
