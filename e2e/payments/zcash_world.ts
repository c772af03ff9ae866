/*
 * Starts an app with its practice Zcash engine and returns the handles with which a payment run
 * opens wallets, pays, mines and checks balances. Engine and run meet at the ledger in the app's
 * data folder: wallets pay through the engine, and the run mines and reads the outputs there. The
 * engine is configured before the first wallet opens, so that no blocks come by themselves. Each
 * trouble replaces the engine's settings, and a cure sends the bare ones.
 */
import { parseZcashAddress } from '#/core/address/codecs/parse_zcash_address';
import { nativeAsset } from '#/core/assets/native_asset';
import { CoinType } from '#/core/coins/coin_type';
import { SecretGenerator } from '#/core/security/secret_generator';
import { startKillableApp } from '#/core/wallet/testing/killable_app';
import { deriveZcashAccount } from '#/core/wallet/zcash/keys/derive_zcash_account';
import { SaplingParams } from '#/core/wallet/zcash/sapling_params';
import { ZcashCore } from '#/core/wallet/zcash/zcash_core';
import { ZcashEngines } from '#/core/wallet/zcash/zcash_engines';
import { ZcashWallet } from '#/core/wallet/zcash/zcash_wallet';
import { FakeClock } from '#/platform/clock/fake_clock';
import { FakeBackgroundJobs } from '#/platform/jobs/fake_background_jobs';
import { Ledger, sumOf } from '../../host/engines/zcash/ledger';
import { ledgerPath } from '../../host/engines/zcash/ledger_path';
import { fundAddress } from '../../host/engines/zcash/pay_address';
import type { PracticeSettings } from '../../host/engines/zcash/practice_settings';
import { createAppPaths } from '../../host/storage/app_paths';
import { ZcashPayer } from '../../practice/zcash/zcash_payer';
import { amountOf, type PaymentWorld } from './payment_world';

const asset = nativeAsset(CoinType.zcash);
/**
 * Payees come from this phrase and not from the wallet's own, so that what they receive doesn't
 * count as held.
 */
const strangersPhrase = `${'abandon '.repeat(11)}about`;
const coins = 12;
const blockMs = 75_000;

export async function startZcashPayments(): Promise<PaymentWorld<ZcashWallet>> {
  const app = await startKillableApp();
  const { host } = app;
  const ledger = new Ledger(createAppPaths(host.dataFolder).resolve(ledgerPath));
  const clock = new FakeClock(Date.now());
  const jobs = new FakeBackgroundJobs();
  // One password for the whole run, so that a wallet opened again at the same path after a kill
  // can read its files.
  const password = new SecretGenerator().walletPassword();
  let payees = 0;
  /** Nobody mines but the run. */
  const set = (settings: PracticeSettings) => () =>
    host.control('engines.configure', { engine: 'zcash', settings: { blockTime: 1_000_000, ...settings } });
  await set({})();
  // The height is awaited although its result is dropped; the transactions are read only after it.
  const outputs = async () => {
    await ledger.height();
    return [...ledger.transactions.values()].flatMap((transaction) => transaction.outputs);
  };
  return {
    chain: new ZcashPayer(ledger),
    clock,
    amount: 10_000_000n,
    finalAfter: 130,
    // Takes the app's services anew at each call, so that a wallet opened after a kill works with
    // those of the app that runs then. Clock and jobs are the same throughout.
    walletAt(path) {
      const { engines: processes, files, http } = app.services;
      const engines = new ZcashEngines(processes, files.folders.applicationSupport);
      const core = new ZcashCore(engines, jobs, new SaplingParams(engines, { files, http, paramFiles: [] }));
      const services = {
        core,
        clock,
        files,
        nodeUrl: 'https://node.test:443',
        nodeFailover: async () => null,
      };
      const wallet = new ZcashWallet({ path, password }, services);
      app.closeWithTest(wallet);
      return wallet;
    },
    async fund(wallet) {
      await wallet.syncNow();
      const address = await wallet.getAddress();
      // Twelve coins of 1 ZEC. A payment is 10,000,000 zatoshis, or 0.1 ZEC, so each coin covers
      // several.
      for (let coin = 0; coin < coins; coin += 1) {
        await fundAddress(host.dataFolder, { address, amount: '1' });
      }
    },
    kill: app.kill,
    sync: (wallet) => wallet.syncNow(),
    async mine(blocks) {
      await ledger.mine(blocks);
      clock.advance(blockMs * blocks);
    },
    async payee() {
      // Counts up first, so the first payee has account 1 and each one an address of its own.
      // `received` relies on this, as it sums everything paid to an address.
      payees += 1;
      const account = { mnemonic: strangersPhrase, passphrase: '', accountIndex: payees };
      return (await deriveZcashAccount(account)).unifiedAddress;
    },
    build: (wallet, destination, amount, terms) =>
      wallet.buildRatePricedTransfer({ ...amountOf(amount), ...terms, asset, destination, feeRate: 0 }),
    received: async (payee) => sumOf((await outputs()).filter(({ address }) => address === payee)),
    async held(wallet) {
      // A unified address bundles several receivers, and an output names just one as its owner. So
      // each address is taken apart before the comparison.
      const own = new Set(
        [...(await wallet.receiveAddresses()).values()].flatMap((address) =>
          Object.values(parseZcashAddress(address)?.receivers ?? {}),
        ),
      );
      // Read before the spent ids, with nothing awaited in between. The other way round, a payment
      // arriving meanwhile could add its change while the coin it spent still counted: a coin of
      // 10 with change of 7 would give 17.
      const all = await outputs();
      const spent = new Set(
        [...ledger.transactions.values()].flatMap(({ inputs }) => inputs.map(({ id }) => id)),
      );
      return sumOf(all.filter(({ id, owner }) => own.has(owner) && !spent.has(id)));
    },
    loseAnswers: set({ lostAnswers: { broadcast: 'connection reset' } }),
    troubles: [
      ['a lost answer', set({ lostAnswers: { broadcast: 'deadline exceeded' } })],
      ['an engine that fails to send', set({ failures: { broadcast: 'connection reset' } })],
      ['a refusal', set({ refusal: 'bad-txns' })],
      ['no network', set({ isOffline: true })],
      ['a cure', set({})],
      ['a cure', set({})],
    ],
    // Waits for the engine to take the settings, then drops its answer, as `heal` has no result.
    heal: async () => void (await set({})()),
  };
}
