/*
 * Runs one wallet file as an app that can be locked, killed and opened again, beside a second
 * wallet restored from the same phrase. The end of the app is a promise: `kill` rejects the
 * current one and puts a new one in its place, and `untilKilled` races work against it, so that
 * nobody waits for a wallet that is gone. Callers go through the device instead of keeping a
 * wallet, because each reopening replaces it.
 */
import { setTimeout as wait } from 'node:timers/promises';
import type { PaymentStanding, PaymentTerms } from '#/core/wallet/payments/payment_under_way';
import type { PendingTransaction } from '#/core/wallet/pending_transaction';
import type { WalletTransfer } from '#/core/wallet/wallet_transfer';
import { Turns } from '#/toolkit/turns';
import { FullDisk } from './full_disk';
import type { PayingWallet, PaymentWorld } from './payment_world';

const ownPath = '/support/wallet_1';
const otherPath = '/support/wallet_2';
const pageSize = 10;
const patienceMs = 2_000;

/** Nothing more comes of what the app was at. */
export class AppKilled extends Error {}

/** The app with the wallet of a run, through all its ends, and the second device that has the same phrase. */
export class PayingDevice {
  readonly disk = new FullDisk();
  readonly #world: PaymentWorld;
  readonly #phrase: string;
  readonly #turns = new Turns();
  #wallet: PayingWallet;
  #second: PayingWallet | null = null;
  #hasSecond = false;
  #end = endOfApp();

  private constructor(world: PaymentWorld, wallet: PayingWallet, phrase: string) {
    this.#world = world;
    this.#wallet = wallet;
    this.#phrase = phrase;
  }

  static async start(world: PaymentWorld): Promise<PayingDevice> {
    const wallet = world.walletAt(ownPath);
    const phrase = await wallet.generate();
    await wallet.startSync();
    await world.fund(wallet);
    // Buries the funds `finalAfter` blocks deep before the wallet reads the chain, so a run starts
    // with money that is final.
    await world.mine(world.finalAfter);
    await world.sync(wallet);
    return new PayingDevice(world, wallet, phrase);
  }

  build(payee: string, amount: bigint | 'all', terms?: PaymentTerms): Promise<PendingTransaction> {
    return this.untilKilled(this.#world.build(this.#wallet, payee, amount, terms));
  }

  whatBecameOf(bill: string): PaymentStanding | null {
    return this.#wallet.whatBecameOf(bill);
  }

  sync(): Promise<void> {
    return this.untilKilled(this.#world.sync(this.#wallet));
  }

  /** The whole activity. */
  async rows(): Promise<readonly WalletTransfer[]> {
    const rows: WalletTransfer[] = [];
    // With 23 transfers this reads at offsets 0, 10 and 20, and stops at the page that has nothing
    // older.
    for (let offset = 0; ; offset += pageSize) {
      const page = { limit: pageSize, offset };
      const { hasOlder, transfers } = await this.untilKilled(this.#wallet.getTransfersPage(page));
      rows.push(...transfers);
      if (!hasOlder) {
        return rows;
      }
    }
  }

  /** The sums of all coins and tokens. */
  async balance(): Promise<{ readonly shown: bigint; readonly held: bigint }> {
    const balances = [...(await this.#wallet.getBalances()).values()];
    const shown = balances.reduce((sum, { total }) => sum + total, 0n);
    return { shown, held: await this.#world.held(this.#wallet) };
  }

  /** Rejects with `AppKilled` when the app that runs now is killed. */
  get end(): Promise<never> {
    return this.#end.promise;
  }

  /**
   * Races against the end of the app that runs at the time of the call. The work isn't cancelled,
   * only no longer waited for.
   */
  untilKilled<T>(work: Promise<T>): Promise<T> {
    return Promise.race([work, this.end]);
  }

  /** The user locks the app and unlocks it. */
  reopen(): Promise<void> {
    return this.#turns.take(async () => {
      // A close that hangs holds up the reopening for two seconds at most.
      await Promise.race([this.#wallet.close(), wait(patienceMs)]);
      await this.#open();
    });
  }

  kill(): Promise<void> {
    return this.#turns.take(async () => {
      await this.#world.kill();
      // Comes after the world has cut the old wallets off, so whoever wakes from this finds them
      // without effect. The new promise has to be there before `#open`, or work of the next app
      // would end at once with the old kill.
      this.#end.reject(new AppKilled('The app was killed'));
      this.#end = endOfApp();
      void this.#wallet.close();
      void this.#second?.close();
      this.#second = null;
      await this.#open();
    });
  }

  /** Pays a stranger from the second device, which knows of this one only what the chain tells. */
  async payFromSecond(): Promise<void> {
    const world = this.#world;
    const second = this.#second ?? world.walletAt(otherPath);
    if (!this.#second) {
      this.#second = second;
      const opening = this.#hasSecond
        ? second.open()
        : second.restore({ seed: this.#phrase, passphrase: '' });
      // Set before the opening has ended: if a kill interrupts the restoring, the next payment
      // opens the file instead of restoring it again.
      this.#hasSecond = true;
      await this.untilKilled(opening);
      await second.startSync();
    }
    await this.untilKilled(world.sync(second));
    const payment = await this.untilKilled(world.build(second, await world.payee(), world.amount / 2n));
    // The answer may have been lost, so after two seconds the run goes on without it; the payment
    // can still arrive.
    await Promise.race([payment.commit(), wait(patienceMs)]);
  }

  async #open(): Promise<void> {
    this.#wallet = this.#world.walletAt(ownPath);
    await this.#wallet.open();
    await this.#wallet.startSync();
  }
}

/**
 * The empty handler keeps a kill that nobody awaits from becoming an unhandled rejection. Those
 * who race against the promise still get the error.
 */
function endOfApp(): PromiseWithResolvers<never> {
  const end = Promise.withResolvers<never>();
  end.promise.catch(() => {}); // Mostly nobody waits for it.
  return end;
}
