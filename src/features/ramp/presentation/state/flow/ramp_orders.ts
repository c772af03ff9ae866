import type { CoinType } from '#/core/coins/coin_type';
import { AppLogger } from '#/core/utils/logger';
import type { WalletBase } from '#/core/wallet/lifecycle_wallet';
import { equals } from '#/toolkit/equality';
import type { RampOrderStore } from '../../../data/ramp_order_store';
import { RampAssets } from '../../../domain/ramp_assets';
import type { RampOrderRecord } from '../../../domain/ramp_order_record';
import type { GetRampOrder } from '../../../domain/use_cases/get_ramp_order';
import type { RampScope } from './ramp_scope';

const hourMs = 3_600_000;
const mostShown = 10;
const mostPolled = 5;

export interface RampOrdersParts {
  /** Of the profile in which the screen was opened, whichever is loaded by now. */
  readonly store: RampOrderStore;
  readonly getOrder: Pick<GetRampOrder, 'call'>;
  readonly clock: { now(): number };
}

interface Wallet {
  readonly walletId: string;
  readonly coin: CoinType;
  /** False once the screen has gone, or the wallet was closed. */
  readonly isActive: () => boolean;
  readonly whatBecameOf: WalletBase['whatBecameOf'];
}

/** The wallet's orders, as the device remembers them and as MoonPay tells them now. */
export class RampOrders {
  readonly #parts: RampOrdersParts;
  readonly #wallet: Wallet;
  #isRefreshing = false;
  /** The store drops them too early when the device's clock is set right meanwhile. */
  readonly #begun = new Map<string, RampOrderRecord>();
  /** How often MoonPay was asked for each. */
  readonly #asked = new Map<string, number>();

  constructor(wallet: Wallet, parts: RampOrdersParts) {
    this.#parts = parts;
    this.#wallet = wallet;
  }

  /** Those that MoonPay has heard of, newest first, with what became of their coins. */
  get shown(): readonly RampOrderRecord[] {
    return this.#told.filter(({ isKnown }) => isKnown).slice(0, mostShown);
  }

  /** Null for an order of another wallet or network. */
  find(orderId: string): RampOrderRecord | null {
    const record = this.#stored(orderId);
    return record && this.#withDeposit(record);
  }

  /** Rejects when the device takes nothing. */
  async begin(record: RampOrderRecord): Promise<void> {
    const { store } = this.#parts;
    try {
      await store.upsert(record);
      this.#begun.set(record.externalTransactionId, record);
    } catch (error) {
      // The app would remember it until its end.
      await quietly(store.remove(record.externalTransactionId));
      throw error;
    }
  }

  /** Gives how the order stands then, whether or not the device takes it. */
  async change(orderId: string, changes: Partial<RampOrderRecord>): Promise<RampOrderRecord | null> {
    const record = this.#stored(orderId) ?? this.#begun.get(orderId);
    const changed = record?.copyWith({ updatedAt: this.#parts.clock.now(), ...changes });
    await this.#keep(changed ? [changed] : []);
    return changed ?? null;
  }

  /** Puts away the banner of all orders that it would stand there for next. */
  async dismissBanner(ramp: RampScope, orderId: string): Promise<void> {
    const dismissed = this.find(orderId);
    if (!dismissed) {
      return;
    }
    const { awaitsDeposit, state } = dismissed;
    const updatedAt = this.#parts.clock.now();
    const alike = this.#records.filter((record) => {
      const one = this.#withDeposit(record);
      return one.state === state && one.awaitsDeposit === awaitsDeposit && one.dismissedState !== state;
    });
    const kept = this.#keep(alike.map((one) => one.copyWith({ updatedAt, dismissedState: state })));
    ramp.change({ orders: this.shown });
    await kept;
  }

  /** Asks MoonPay for the newest open orders, or for one. */
  async refresh(ramp: RampScope, orderId: string | null = null): Promise<void> {
    if (this.#isRefreshing) {
      return;
    }
    this.#isRefreshing = true;
    try {
      for (const record of this.#toAskFor(orderId)) {
        await this.#ask(record);
      }
    } finally {
      this.#isRefreshing = false;
    }
    ramp.change({ orders: this.shown });
  }

  #toAskFor(orderId: string | null): readonly RampOrderRecord[] {
    const now = this.#parts.clock.now();
    const open = this.#records.filter(
      ({ externalTransactionId, isLive }) =>
        isLive && (orderId ?? externalTransactionId) === externalTransactionId,
    );
    const told = open.filter(({ state }) => state !== null);
    // Without MoonPay's id nobody knows whether there ever was an order; what was paid is asked for until it ends.
    const untold = open.filter(
      ({ createdAt, isKnown, state }) => state === null && (isKnown || now - createdAt < hourMs),
    );
    // Nobody is left out for good, however many there are.
    const timesOf = ({ externalTransactionId }: RampOrderRecord) =>
      this.#asked.get(externalTransactionId) ?? 0;
    return [...told, ...untold].toSorted((a, b) => timesOf(a) - timesOf(b)).slice(0, mostPolled);
  }

  async #ask(record: RampOrderRecord): Promise<void> {
    const { clock, getOrder } = this.#parts;
    const { externalTransactionId: orderId, flow } = record;
    if (!this.#wallet.isActive()) {
      return;
    }
    this.#asked.set(orderId, (this.#asked.get(orderId) ?? 0) + 1);
    const order = await getOrder.call({ orderId, flow });
    if (!order.ok || !order.value || !this.#wallet.isActive()) {
      return;
    }
    const stored = this.#stored(orderId) ?? record;
    // After some days the wallet forgets what it has paid for. What is leaving just now can still be refused.
    const deposit = this.#wallet.whatBecameOf(stored.paymentKey);
    const isLeaving = deposit?.kind === 'leaving' && deposit.txId === '';
    const updated = stored.withDeposit(isLeaving ? null : deposit).updatedFrom(order.value, clock.now());
    if (!equals(updated.copyWith({ updatedAt: stored.updatedAt }), stored)) {
      await this.#keep([updated]);
    }
  }

  #withDeposit(record: RampOrderRecord): RampOrderRecord {
    return record.withDeposit(this.#wallet.whatBecameOf(record.paymentKey));
  }

  #stored(orderId: string): RampOrderRecord | null {
    return this.#records.find(({ externalTransactionId }) => externalTransactionId === orderId) ?? null;
  }

  /** With what the wallet says of their coins. */
  get #told(): readonly RampOrderRecord[] {
    return this.#records.map((record) => this.#withDeposit(record));
  }

  get #records(): readonly RampOrderRecord[] {
    const { coin, walletId } = this.#wallet;
    const records = this.#parts.store.read(walletId);
    return records.filter(({ environment }) => RampAssets.networkMatches(coin, environment));
  }

  /** What can't be stored shows until the end of the app all the same. */
  async #keep(records: readonly RampOrderRecord[]): Promise<void> {
    if (records.length > 0) {
      await quietly(this.#parts.store.upsert(...records));
    }
  }
}

async function quietly(write: Promise<void>): Promise<void> {
  await write.catch((error) => AppLogger.w(`Ramp: orders could not be written down: ${error}`));
}
