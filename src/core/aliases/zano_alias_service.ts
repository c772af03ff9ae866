/*
 * Answers questions about aliases through a daemon and keeps a remembered list for each wallet in
 * step with what the chain lists. Listing a wallet's own aliases goes from a snapshot of the owner
 * through the remembered list to the chain, and the merged result is written back and names the
 * wallet. On that way an `AppException` from reading the address or asking the chain falls back to
 * what is remembered. The class holds no state beyond its services, so the owner taken at the
 * start of a call is what ties the later writes to one wallet.
 */
import { chainCapabilities } from '#/config/chain_capabilities';
import { AliasMessages } from '#/l10n/alias_messages';
import { isResolvableAlias, normalizeAlias } from '../address/alias_format';
import { AppException } from '../error/exceptions';
import type { ActiveWalletStore } from '../registry/active_wallet_store';
import type { WalletRegistry } from '../registry/wallet_registry';
import type { WalletSessionManager } from '../session/wallet_session_manager';
import { AppLogger } from '../utils/logger';
import type { AddressAliases, AliasDaemon } from './alias_daemon';
import { type AliasOwner, openAliasOwner } from './alias_owner';
import type { AliasRegistrations } from './alias_registrations';
import { AliasCost, AliasRegistration, AliasResolution, type AliasService } from './alias_service';
import type { OwnedAliases } from './owned_aliases';

interface AliasServices {
  readonly daemon: AliasDaemon;
  readonly registrations: AliasRegistrations;
  readonly session: WalletSessionManager;
  readonly activeWallet: ActiveWalletStore;
  readonly registry: WalletRegistry;
  /**
   * Keyed by wallet id; lists still stored under an address are moved by `#takeOver`.
   */
  readonly owned: OwnedAliases;
}

export class ZanoAliasService implements AliasService {
  readonly #services: AliasServices;

  constructor(services: AliasServices) {
    this.#services = services;
  }

  /**
   * Text that can't be an alias is answered here and never reaches the daemon. The result keeps
   * "no such alias" apart from "could not ask", so a failed lookup is not mistaken for a free
   * name.
   */
  async resolveAlias(text: string): Promise<AliasResolution> {
    const alias = normalizeAlias(text);
    if (!isResolvableAlias(alias)) {
      return AliasResolution.notFound(AliasMessages.malformed);
    }
    try {
      const address = await this.#services.daemon.addressOf(alias);
      return address === null
        ? AliasResolution.notFound(AliasMessages.unknown)
        : AliasResolution.found(address);
    } catch (error) {
      // Only an `AppException` becomes a result; anything else is rethrown, so that a programming
      // error does not pass for a network failure.
      if (error instanceof AppException) {
        AppLogger.w(`resolveAlias(${alias}) failed: ${error.message}`);
        return AliasResolution.unreachable;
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
    const { wallet } = this.#services.session;
    // With no wallet in the session the check is skipped, and the owner alone decides what can be
    // read.
    if (wallet && !chainCapabilities[wallet.coin.name].aliases) {
      return []; // No Zano node may learn of addresses on other chains.
    }
    // Taken before the first wait: read any later, it could be the owner of a wallet opened in the
    // meantime, and the steps below would then mix two wallets.
    const owner = this.#owner;
    await this.#services.registrations.settled();
    const aliases = await this.#resolveMyAliases(owner);
    // Also runs when the list is only the remembered one, because the chain gave no usable answer.
    await this.#nameWalletAfter(aliases, owner);
    return aliases;
  }

  /**
   * Null means that the list can't be told while a registration of the wallet is unclear; an empty
   * list means that none are remembered.
   */
  rememberedAliases(walletId: string): readonly string[] | null {
    const { owned, registrations } = this.#services;
    return registrations.unclearOf(walletId) === null ? owned.of(walletId) : null;
  }

  get unclearAlias(): string | null {
    const { walletId } = this.#owner;
    return walletId === null ? null : this.#services.registrations.unclearOf(walletId);
  }

  async registerAlias(text: string): Promise<AliasRegistration> {
    const txId = await this.#services.registrations.register(normalizeAlias(text), this.#owner);
    return new AliasRegistration({ txId });
  }

  get #owner(): AliasOwner {
    return openAliasOwner(this.#services.session, this.#services.activeWallet);
  }

  /**
   * Each early return hands back the best list known so far and leaves storage to a later call.
   * Only an answer from the chain, received while the owner is still open, leads to `#reconcile`.
   */
  async #resolveMyAliases(owner: AliasOwner): Promise<readonly string[]> {
    const { walletId } = owner;
    const remembered = walletId === null ? [] : this.#services.owned.of(walletId);
    const address = await readOrNull('getMyAliases: could not read wallet address', owner.readAddress);
    if (address === null || !owner.isStillOpen()) {
      return remembered;
    }
    // The old place is looked at only when nothing is remembered under the wallet id, so a newer
    // list is never replaced by an older one.
    const known = remembered.length > 0 ? remembered : await this.#takeOver(address, walletId);
    const onChain = await this.#askChain(address);
    // Asked again because the wallet may have been closed during the lookup; its lists and names
    // then stay as they are.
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
    // Without a wallet id there is nowhere to move the list, so it is returned and stays under the
    // address.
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
    // `NOT_FOUND` is a proper answer: the address has no aliases. Any other failing status must
    // become null, since `#reconcile` would take its list at face value and drop remembered
    // aliases that are not pending.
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
    const { owned, registry, registrations } = this.#services;
    // A new map, so the deletions below don't touch what `registrations` handed out.
    const pending = new Map(walletId === null ? [] : registrations.pendingOf(walletId));
    for (const alias of onChain) {
      pending.delete(alias);
    }
    // With `onChain` [a], `known` [a, b, c] and only b pending, the result is [a, b] and the name
    // c is cleared. Once the chain lists b too, b has left `pending`, so it is not added a second
    // time.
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

  /**
   * Uses the first alias of the list. `isStillOpen` is taken off its object here, and
   * `readAddress` is passed on bare in `#resolveMyAliases`, so neither may rely on `this`.
   */
  async #nameWalletAfter([alias]: readonly string[], { walletId, isStillOpen }: AliasOwner): Promise<void> {
    if (alias !== undefined && walletId !== null && isStillOpen()) {
      await this.#services.registry.applyAliasName(walletId, alias);
    }
  }
}

/** Null, and a warning, for an `AppException`. */
async function readOrNull<T>(label: string, read: () => Promise<T>): Promise<T | null> {
  try {
    // The `await` is needed: returning the bare promise would let its rejection bypass the
    // `catch`.
    return await read();
  } catch (error) {
    if (error instanceof AppException) {
      AppLogger.w(`${label}: ${error.message}`);
      return null;
    }
    throw error;
  }
}
