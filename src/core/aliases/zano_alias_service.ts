import type { DeviceClock } from '#/platform/clock/device_clock';
import { isResolvableAlias, normalizeAlias } from '../address/alias_format';
import { AppException, RpcException, WalletClosedException, WalletException } from '../error/exceptions';
import type { ActiveWalletStore } from '../registry/active_wallet_store';
import type { WalletRegistry } from '../registry/wallet_registry';
import type { WalletSessionManager } from '../session/wallet_session_manager';
import { AppLogger } from '../utils/logger';
import type { ZanoSwapOps } from '../wallet/wallet_capabilities';
import type { AddressAliases, AliasDaemon } from './alias_daemon';
import { AliasCost, AliasRegistration, AliasResolution, type AliasService } from './alias_service';
import type { OwnedAliases, PendingRegistrations } from './owned_aliases';

/** How long a registration may take to reach the chain before it counts as lost. */
const pendingMs = 3_600_000;

interface AliasServices {
  readonly daemon: AliasDaemon;
  readonly swapOps: ZanoSwapOps;
  readonly session: WalletSessionManager;
  readonly activeWallet: ActiveWalletStore;
  readonly registry: WalletRegistry;
  readonly owned: OwnedAliases;
  readonly clock: Pick<DeviceClock, 'now'>;
}

/** The wallet that a request is about. */
interface Owner {
  readonly walletId: string | null;
  readonly readAddress: () => Promise<string>;
  /** Ask after every wait: what belongs to this wallet must not be written under the next. */
  readonly isStillOpen: () => boolean;
}

export class ZanoAliasService implements AliasService {
  readonly #services: AliasServices;

  constructor(services: AliasServices) {
    this.#services = services;
  }

  async resolveAlias(text: string): Promise<AliasResolution> {
    const alias = normalizeAlias(text);
    if (!isResolvableAlias(alias)) {
      return AliasResolution.notFound('Use lowercase a-z and 0-9 only.');
    }
    try {
      const address = await this.#services.daemon.addressOf(alias);
      return address === null ? AliasResolution.notFound('Alias not found') : AliasResolution.found(address);
    } catch (error) {
      if (error instanceof RpcException) {
        return AliasResolution.notFound('Alias not found');
      }
      if (error instanceof AppException) {
        AppLogger.w(`resolveAlias(${alias}) failed: ${error.message}`);
        return AliasResolution.notFound('Could not reach the network.');
      }
      throw error;
    }
  }

  async getAliasByAddress(address: string): Promise<readonly string[]> {
    return (await this.#services.daemon.aliasesOf(address)).aliases;
  }

  async getAliasReward(alias: string): Promise<AliasCost> {
    return AliasCost.fromReward(await this.#services.daemon.rewardFor(normalizeAlias(alias)));
  }

  async getMyAliases(): Promise<readonly string[]> {
    const owner = this.#owner;
    const aliases = await this.#resolveMyAliases(owner);
    await this.#nameWalletAfter(aliases, owner);
    return aliases;
  }

  async registerAlias(text: string): Promise<AliasRegistration> {
    const alias = normalizeAlias(text);
    const owner = this.#owner;
    const address = await owner.readAddress();
    if (!owner.isStillOpen()) {
      throw new WalletClosedException('The wallet is not open any more');
    }
    const txId = await this.#services.swapOps.registerAlias({ address, alias });
    try {
      await this.#rememberRegistration(alias, owner);
    } catch (error) {
      // It is paid for: a failure told now would make people pay again.
      AppLogger.w(`registerAlias: could not remember ${alias}: ${error}`);
    }
    return new AliasRegistration({ txId });
  }

  /** The open wallet's own id comes first, because the active one follows it only a moment later. */
  get #owner(): Owner {
    const { session, activeWallet } = this.#services;
    const { wallet, generation } = session;
    return {
      walletId: session.walletId ?? activeWallet.activeWalletId,
      readAddress: async () => {
        if (!wallet) {
          throw new WalletException('No active wallet session');
        }
        return wallet.getAddress();
      },
      isStillOpen: () => session.generation === generation,
    };
  }

  async #resolveMyAliases(owner: Owner): Promise<readonly string[]> {
    const { walletId } = owner;
    const remembered = walletId === null ? [] : this.#services.owned.of(walletId);
    const address = await readOrNull('getMyAliases: could not read wallet address', owner.readAddress);
    if (address === null || !owner.isStillOpen()) {
      return remembered;
    }
    const known = remembered.length > 0 ? remembered : await this.#takeOver(address, walletId);
    const onChain = await this.#askChain(address);
    if (!onChain || !owner.isStillOpen()) {
      return known;
    }
    // A registration may have been remembered during the wait.
    const latest = walletId === null ? known : this.#services.owned.of(walletId);
    return this.#reconcile(walletId, latest, onChain.aliases);
  }

  /** Aliases were once remembered by the wallet's address. */
  async #takeOver(address: string, walletId: string | null): Promise<readonly string[]> {
    const { owned } = this.#services;
    const aliases = owned.of(address);
    if (aliases.length > 0 && walletId !== null) {
      await Promise.all([owned.write(walletId, aliases), owned.write(address, [])]);
    }
    return aliases;
  }

  /** Null when the chain's answer is no use. */
  async #askChain(address: string): Promise<AddressAliases | null> {
    const answer = await readOrNull('getMyAliases chain lookup failed', () =>
      this.#services.daemon.aliasesOf(address),
    );
    if (answer && !['', 'OK', 'NOT_FOUND'].includes(answer.status)) {
      AppLogger.w(`getMyAliases: daemon answered ${answer.status}; keeping the remembered list`);
      return null;
    }
    return answer;
  }

  /** What the chain lists, and then the registrations that it may yet list. */
  async #reconcile(
    walletId: string | null,
    known: readonly string[],
    onChain: readonly string[],
  ): Promise<readonly string[]> {
    const { owned, registry, clock } = this.#services;
    const now = clock.now();
    const pending: PendingRegistrations = new Map(
      [...(walletId === null ? [] : owned.pendingOf(walletId))].filter(
        ([alias, askedAt]) => !onChain.includes(alias) && now - askedAt < pendingMs,
      ),
    );
    const aliases = [...onChain, ...known.filter((alias) => pending.has(alias))];
    if (walletId !== null) {
      // All begin at once: after a wait the preferences may be those of another profile.
      await Promise.all([
        owned.writePending(walletId, pending),
        owned.write(walletId, aliases),
        ...known
          .filter((alias) => !aliases.includes(alias))
          .map((alias) => registry.clearAliasName(walletId, alias)),
      ]);
    }
    return aliases;
  }

  async #rememberRegistration(alias: string, owner: Owner): Promise<void> {
    const { owned, clock } = this.#services;
    const { walletId } = owner;
    if (walletId === null || !owner.isStillOpen()) {
      return;
    }
    const aliases = [...new Set([...owned.of(walletId), alias])];
    await Promise.all([
      owned.write(walletId, aliases),
      owned.writePending(walletId, new Map([...owned.pendingOf(walletId), [alias, clock.now()]])),
    ]);
    await this.#nameWalletAfter(aliases, owner);
  }

  async #nameWalletAfter([alias]: readonly string[], { walletId, isStillOpen }: Owner): Promise<void> {
    if (alias !== undefined && walletId !== null && isStillOpen()) {
      await this.#services.registry.applyAliasName(walletId, alias);
    }
  }
}

/** Null, and a warning, for an `AppException`. */
async function readOrNull<T>(label: string, read: () => Promise<T>): Promise<T | null> {
  try {
    return await read();
  } catch (error) {
    if (error instanceof AppException) {
      AppLogger.w(`${label}: ${error.message}`);
      return null;
    }
    throw error;
  }
}
