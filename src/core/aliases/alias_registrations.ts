import type { DeviceClock } from '#/platform/clock/device_clock';
import { withTimeLimit } from '#/toolkit/timers';
import { WalletClosedException } from '../error/exceptions';
import { BroadcastUncertainException } from '../error/transaction_errors';
import type { WalletRegistry } from '../registry/wallet_registry';
import { AppLogger } from '../utils/logger';
import type { ZanoSwapOps } from '../wallet/wallet_capabilities';
import type { AliasOwner } from './alias_owner';
import type { OwnedAliases, PendingRegistrations } from './owned_aliases';

/** How long a registration may take to reach the chain before it counts as lost. */
const pendingMs = 3_600_000;
/** An engine that works on a payment is never given up, so it may hold up whoever waits for it for ever. */
const longestWaitMs = 20_000;

interface RegistrationServices {
  readonly swapOps: Pick<ZanoSwapOps, 'registerAlias'>;
  readonly owned: OwnedAliases;
  readonly registry: Pick<WalletRegistry, 'applyAliasName'>;
  readonly clock: DeviceClock;
}

/**
 * Pays for aliases. Each one is pending from before it is paid for, and the wallet's own as soon as the engine says that
 * it is. Between the two nobody knows whether it was paid for: the answer was lost, or the app ended before it came.
 */
export class AliasRegistrations {
  readonly #services: RegistrationServices;
  /** Times of the wall clock, and what the other clock showed then. */
  readonly #elapsedAt = new Map<number, number>();
  #latest: { readonly owner: AliasOwner; readonly ended: Promise<unknown> } | null = null;

  constructor(services: RegistrationServices) {
    this.#services = services;
  }

  /** Gives the transaction's id. */
  register(alias: string, owner: AliasOwner): Promise<string> {
    const registering = this.#register(alias, owner);
    this.#latest = { owner, ended: Promise.allSettled([registering]) };
    return registering;
  }

  /** Resolves when nothing is being registered for the open wallet, or after a long time. */
  async settled(): Promise<void> {
    if (this.#latest?.owner.isStillOpen()) {
      await withTimeLimit(this.#latest.ended, longestWaitMs, () => {});
    }
  }

  /** Those that the chain may yet list. */
  pendingOf(walletId: string): PendingRegistrations {
    const { owned, clock } = this.#services;
    const pending = [...owned.pendingOf(walletId)].map(
      ([alias, askedAt]) => [alias, this.#putRight(askedAt)] as const,
    );
    return new Map(pending.filter(([, askedAt]) => clock.now() - askedAt < pendingMs));
  }

  /** The alias that may be paid for. Null: there is none. */
  unclearOf(walletId: string): string | null {
    const owned = this.#services.owned.of(walletId);
    return [...this.pendingOf(walletId).keys()].find((alias) => !owned.includes(alias)) ?? null;
  }

  /** When it was by the wall clock as it is set now. One from the future was now. */
  #putRight(time: number): number {
    const { clock } = this.#services;
    const [now, elapsed] = [clock.now(), clock.elapsed()];
    const elapsedThen = this.#elapsedAt.get(time) ?? elapsed - Math.max(0, now - time);
    this.#elapsedAt.set(time, elapsedThen);
    return Math.round(now - (elapsed - elapsedThen));
  }

  async #register(alias: string, owner: AliasOwner): Promise<string> {
    const { swapOps, owned, registry } = this.#services;
    const address = await owner.readAddress();
    if (!owner.isStillOpen()) {
      throw new WalletClosedException('The wallet is not open any more');
    }
    void this.#remember(owner, (walletId) => this.#setPending(walletId, alias, true));
    let txId: string;
    try {
      txId = await swapOps.registerAlias({ address, alias });
    } catch (error) {
      if (!(error instanceof BroadcastUncertainException)) {
        await this.#remember(owner, (walletId) => this.#setPending(walletId, alias, false));
      }
      throw error;
    }
    await this.#remember(owner, (walletId) => {
      const aliases = [...new Set([...owned.of(walletId), alias])];
      return Promise.all([
        this.#setPending(walletId, alias, true),
        owned.write(walletId, aliases),
        registry.applyAliasName(walletId, aliases[0] ?? alias),
      ]);
    });
    return txId;
  }

  #setPending(walletId: string, alias: string, isPending: boolean): Promise<void> {
    const { owned, clock } = this.#services;
    const pending = new Map(owned.pendingOf(walletId));
    pending.delete(alias);
    if (isPending) {
      const now = clock.now();
      this.#elapsedAt.set(now, clock.elapsed());
      pending.set(alias, now);
    }
    return owned.writePending(walletId, pending);
  }

  /** Never fails: an error told after the payment would make people pay again. */
  async #remember(owner: AliasOwner, write: (walletId: string) => Promise<unknown>): Promise<void> {
    const { walletId } = owner;
    if (walletId === null || !owner.isStillOpen()) {
      return;
    }
    try {
      await write(walletId);
    } catch (error) {
      AppLogger.w(`registerAlias: could not remember the registration: ${error}`);
    }
  }
}
