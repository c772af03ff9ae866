/*
 * Measures how long a Solana wallet takes to open, to notice a payment, to send one and to read a
 * page of its history, and how much its scripts weigh. The timed cases get their wallets and
 * practice chain from `withSolanaWallets`, prepare everything outside the clock and hand only the
 * final step to `timed`. The weight comes from the built page under `dist`, so a build has to be
 * there first.
 */
import { readdirSync, readFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import { gzipSync } from 'node:zlib';
import { nativeAsset } from '#/core/assets/native_asset';
import { CoinType } from '#/core/coins/coin_type';
import type { Bench } from './bench';
import { timed } from './timed';
import { withSolanaWallets } from './with_solana_wallets';

const sol = nativeAsset(CoinType.solana);
const assets = fileURLToPath(new URL('../dist/page/assets/', import.meta.url));
const rowCount = 2_000;

export default [
  {
    name: 'A Solana wallet opened, with its last balance',
    unit: 'ms',
    allowed: 300,
    run: () =>
      withSolanaWallets(async ({ again, first }) => {
        await first.generate();
        await first.close();
        return timed(async () => {
          await again.open();
          await again.getBalances();
        });
      }),
  },
  {
    name: 'A Solana payment seen after it landed',
    unit: 'ms',
    allowed: 2_000,
    run: () =>
      withSolanaWallets(async ({ chain, first, node }) => {
        await first.generate();
        await first.startSync();
        // The payment waits until the node has an address to watch. Otherwise it could land before
        // the wallet listens, and the figure would not be that of a live update.
        await until(() => (node.updates?.addresses.length ?? 0) > 0);
        chain.pay(await first.getAddress(), 1_000_000_000n);
        return timed(() => until(async () => (await first.getBalances()).get(sol.id)?.total !== 0n));
      }),
  },
  {
    name: 'A Solana payment from "Confirm & send" to "sent"',
    unit: 'ms',
    allowed: 1_500,
    run: () =>
      withSolanaWallets(async ({ chain, first }) => {
        await first.generate();
        const destination = await first.getAddress();
        chain.pay(destination, 1_000_000_000n);
        const payment = await first.buildRatePricedTransfer({ amount: 1n, asset: sol, destination });
        return timed(() => payment.commit());
      }),
  },
  {
    name: 'A page out of 2,000 Solana transactions',
    unit: 'ms',
    allowed: 20,
    run: () =>
      withSolanaWallets(async ({ chain, first }) => {
        await first.generate();
        for (let count = 0; count < rowCount; count += 1) {
          chain.pay(await first.getAddress(), 1_000_000n);
        }
        const limit = 10;
        // Goes through all 200 pages before the clock starts, so work that only a first pass needs
        // stays out of the figure. The timed page begins at row 1,000.
        for (let offset = 0; offset < rowCount; offset += limit) {
          await first.getTransfersPage({ limit, offset });
        }
        return timed(() => first.getTransfersPage({ limit, offset: rowCount / 2 }));
      }),
  },
  {
    name: 'Code that the first Solana wallet loads',
    unit: 'KB',
    allowed: 80,
    run: async () => {
      const scripts = readdirSync(assets).filter((name) => /^(build_)?solana_.*\.js$/.test(name));
      const sizes = scripts.map((name) => gzipSync(readFileSync(assets + name), { level: 9 }).length);
      // Each script is compressed by itself, and 1 KB is 1,000 bytes here, so the limit of 80
      // means 80,000 bytes.
      return sizes.reduce((sum, size) => sum + size, 0) / 1_000;
    },
  },
] satisfies Bench[];

/**
 * Asks again 5 ms after each answer, so a measured wait can end about that much late. It has no
 * time limit of its own: pass only conditions that are bound to come true.
 */
async function until(isTrue: () => boolean | Promise<boolean>): Promise<void> {
  while (!(await isTrue())) {
    await new Promise((resolve) => setTimeout(resolve, 5));
  }
}
