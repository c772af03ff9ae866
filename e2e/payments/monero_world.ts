import { setTimeout as wait } from 'node:timers/promises';
import { onTestFinished } from 'vitest';
import { nativeAsset } from '#/core/assets/native_asset';
import { CoinType } from '#/core/coins/coin_type';
import { EngineBusyException } from '#/core/error/exceptions';
import { SecretGenerator } from '#/core/security/secret_generator';
import { MoneroEngines } from '#/core/wallet/monero/monero_engines';
import { MoneroFfiWallet } from '#/core/wallet/monero/monero_ffi_wallet';
import { startKillableApp } from '#/core/wallet/testing/killable_app';
import { FakeClock } from '#/platform/clock/fake_clock';
import type { EngineProcess, Engines } from '#/platform/engines/engines';
import { Turns } from '#/toolkit/turns';
import { buildForTests } from '../../host/children/build_for_tests';
import { lookUpPath, paymentPath } from '../../host/engines/monero/daemon_paths';
import { OtherWallet } from '../../host/engines/monero/testing/other_wallet';
import { type DaemonFault, PrivateMonerod } from '../../host/engines/monero/testing/private_monerod';
import { amountOf, type PaymentWorld } from './payment_world';

const asset = nativeAsset(CoinType.monero);
const blockMs = 120_000;
/** Each payment takes two, and its change is locked for ten blocks. */
const coins = 70;
/** For so many blocks a new coin can't be spent. */
const lockedBlocks = 60;
/** Of one transaction, beside its change. */
const mostOutputs = 15;
/** There may be no network. */
const longestSyncMs = 4_000;
/** The engine has one wallet. */
const handle = 1;

/** Needs `monerod`. Its wallets have the real engine, so a run takes a minute or two. */
export async function startMoneroPayments(): Promise<PaymentWorld<WatchedWallet>> {
  await buildForTests({ monero_thread: 'host/engines/monero/testing/hasty_thread.ts' });
  const daemon = await PrivateMonerod.start();
  onTestFinished(() => daemon.stop());
  const others = await OtherWallet.start(daemon);
  onTestFinished(() => others.stop());
  const app = await startKillableApp();
  const clock = new FakeClock(Date.now());
  const password = new SecretGenerator().walletPassword();
  const miner = await others.address(0);
  const places = new Map<string, number>();
  let engines = new WatchedEngines(app.services.engines);
  let last: WatchedWallet | null = null;
  let twin: Promise<OtherWallet> | null = null;

  const fail = (path: string, fault: DaemonFault) => () => void daemon.faults.set(path, fault);
  const cure = () => daemon.faults.clear();
  /** The same wallet, as the Monero project's own program has it. */
  const startTwin = async () => {
    const wallet = await OtherWallet.start(daemon, (await last?.getRestoreInfo('')) ?? null);
    onTestFinished(() => wallet.stop());
    return wallet;
  };
  const twinAnew = async () => {
    twin ??= startTwin();
    const wallet = await twin;
    // It would wait for what its daemon was made to forget.
    await wallet.call('rescan_blockchain', { hard: true });
    return wallet;
  };
  /** Two blocks can't be made at once. */
  const mining = new Turns();
  return {
    clock,
    amount: 10n ** 12n,
    finalAfter: 13,
    walletAt(path) {
      const wallet = new WatchedWallet(
        { path, password },
        {
          engines: engines.ofWallets,
          files: app.services.files,
          clock,
          nodeUrl: `http://${daemon.address}`,
          nodeFailover: async () => null,
          nodeHealthCheck: async () => true,
        },
      );
      wallet.watched = engines;
      last = wallet;
      app.closeWithTest(wallet);
      return wallet;
    },
    async fund(wallet) {
      await daemon.mine(coins, await wallet.getAddress());
      await daemon.mine(lockedBlocks, miner);
    },
    async kill() {
      const { files } = app.services;
      // A page that ends by itself has its engines save what they know.
      const caches = await Promise.all(
        ['/support/wallet_1', '/support/wallet_2'].map(async (path) => ({
          path,
          bytes: (await files.exists(path)) ? await files.readBytes(path) : null,
        })),
      );
      await app.kill();
      engines = new WatchedEngines(app.services.engines);
      for (const { bytes, path } of caches) {
        await (bytes && app.services.files.writeBytes(path, bytes).catch(() => {})); // The disk may be full.
      }
    },
    async sync(wallet) {
      const tip = await daemon.height();
      const start = performance.now();
      do {
        await wallet.startSync();
        await wait(20);
        // It waits for the scan that runs.
        await wallet.engine?.call('store', handle);
      } while (
        Number(await wallet.engine?.call('blockChainHeight', handle)) < tip &&
        performance.now() - start < longestSyncMs
      );
      await wallet.startSync();
      await wait(100); // It follows its payments beside its polls.
    },
    async mine(blocks) {
      await mining.take(() => daemon.mine(blocks, miner));
      clock.advance(blockMs * blocks);
      await wait(100); // The library takes its time for a payment.
    },
    async payee() {
      const made = await others.call<{ address: string; address_index: number }>('create_address', {
        account_index: 0,
      });
      places.set(made.address, made.address_index);
      return made.address;
    },
    build: (wallet, destination, amount, terms) =>
      wallet.buildRatePricedTransfer({ ...amountOf(amount), ...terms, asset, destination, feeRate: 0 }),
    async received(payee) {
      await others.refresh();
      const place = places.get(payee);
      const { per_subaddress: found = [] } = await others.call<{
        per_subaddress?: { address_index: number; balance: number }[];
      }>('get_balance', { account_index: 0, address_indices: [place] });
      return BigInt(found.find(({ address_index }) => address_index === place)?.balance ?? 0);
    },
    async held() {
      const { balance } = await (await twinAnew()).call<{ balance: number }>('get_balance', {
        account_index: 0,
      });
      return BigInt(balance);
    },
    loseAnswers: fail(paymentPath, 'is lost'),
    troubles: [
      ['a false refusal', fail(paymentPath, 'is refused wrongly')],
      ['a refusal', fail(paymentPath, 'is refused')],
      ['a daemon that fails', fail(paymentPath, 'fails')],
      ['a daemon that tells nothing', fail(lookUpPath, 'fails')],
      ['a daemon that forgets what waits', () => daemon.call('flush_txpool')],
      [
        'a second device that moves all coins before their payments are in a block',
        () =>
          mining.take(async () => {
            const device = await twinAnew();
            const faults = [...daemon.faults];
            cure();
            await daemon.call('flush_txpool');
            const own = { address: await device.address(0), account_index: 0 };
            await device.call('sweep_all', { ...own, outputs: mostOutputs });
            await daemon.mine(1, miner);
            for (const [path, fault] of faults) {
              daemon.faults.set(path, fault);
            }
          }),
      ],
      [
        'undone blocks',
        (random) =>
          mining.take(async () => {
            const depth = 1 + random(3);
            await daemon.undo(depth);
            if (random(2) === 0) {
              await daemon.call('flush_txpool');
            }
            await daemon.mine(depth + 1, miner);
            return depth;
          }),
      ],
      ['a cure', cure],
      ['a cure', cure],
    ],
    async heal() {
      cure();
      // A daemon never mines what it once took for broken, such as a coin that was locked again by undone blocks.
      await daemon.call('flush_txpool');
    },
  };
}

/** Tells which process the last wallet got. */
class WatchedEngines implements Engines {
  readonly #engines: Engines;
  readonly ofWallets = new MoneroEngines(this);
  last: EngineProcess | null = null;

  constructor(engines: Engines) {
    this.#engines = engines;
  }

  async start(engine: string): Promise<EngineProcess> {
    this.last = await this.#engines.start(engine);
    return this.last;
  }
}

class WatchedWallet extends MoneroFfiWallet {
  watched: WatchedEngines | null = null;
  engine: EngineProcess | null = null;

  override async generate(): Promise<string> {
    return this.#watch(() => super.generate());
  }

  override async restore(...values: Parameters<MoneroFfiWallet['restore']>): Promise<void> {
    return this.#watch(() => super.restore(...values));
  }

  /** As the app does: the engine of before may still save the wallet. */
  override async open(): Promise<void> {
    for (;;) {
      try {
        return await this.#watch(() => super.open());
      } catch (error) {
        if (!(error instanceof EngineBusyException)) {
          throw error;
        }
        await wait(50);
      }
    }
  }

  async #watch<T>(enter: () => Promise<T>): Promise<T> {
    const result = await enter();
    this.engine = this.watched?.last ?? null;
    return result;
  }
}
