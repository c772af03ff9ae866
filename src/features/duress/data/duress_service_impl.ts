/*
 * Sets up, changes and deletes the decoys of the loaded profile. They live in a child profile with
 * its own registry, and a PIN slot opens it while the index has it as active. Most changes pass
 * through `#change`, which queues them in `DecoyChanges` and checks the loaded profile when their
 * turn comes. New wallets are noted, then made, then listed, and a new profile gets its PIN last.
 * Removals also hold the session, and only decoys of the real profile are signalled to the backup.
 */
import type { CoinType } from '#/core/coins/coin_type';
import type { ActiveProfile } from '#/core/profile/active_profile';
import { ProfileId } from '#/core/profile/profile_id';
import type { ProfileIndex } from '#/core/profile/profile_index';
import type { ProfileIndexStore } from '#/core/profile/profile_index_store';
import type { ProfileVault } from '#/core/profile/profile_vault';
import type { NewWalletRecord, WalletRecord } from '#/core/registry/wallet_record';
import type { SecretGenerator } from '#/core/security/secret_generator';
import type { WalletSessionManager } from '#/core/session/wallet_session_manager';
import type { SecureStorage } from '#/core/storage/secure_storage';
import type { WalletKeyMaterial } from '#/core/wallet/wallet_key_material';
import type { DeviceClock } from '#/platform/clock/device_clock';
import type { DecoyRestoreSpec, RestoredDecoy } from '../domain/decoy_restore_spec';
import type { CreatedDecoy, DecoySpec } from '../domain/decoy_spec';
import { DuressException } from '../domain/duress_exception';
import type { DuressService, NewDuressMode } from '../domain/duress_service';
import { DuressStatus } from '../domain/duress_status';
import { arrangeDecoys } from './arrange_decoys';
import type { DecoyChanges } from './decoy_changes';
import type { DecoyFactory } from './decoy_factory';
import { freeSlots } from './free_slots';
import { letPinOpen } from './let_pin_open';
import { listDecoys } from './list_decoys';
import { newProfileId } from './new_profile_id';
import { orRefuse } from './or_refuse';
import type { ProfileStores } from './profile_stores';
import { restoreDecoys } from './restore_decoys';
import { tryDuressStep } from './try_duress_step';
import { writeNewProfile } from './write_new_profile';

interface DuressServiceParts {
  readonly activeProfile: ActiveProfile;
  readonly changes: DecoyChanges;
  readonly clock: Pick<DeviceClock, 'now'>;
  readonly factory: DecoyFactory;
  readonly indexStore: ProfileIndexStore;
  readonly secrets: SecretGenerator;
  readonly session: WalletSessionManager;
  readonly storage: SecureStorage;
  readonly stores: ProfileStores;
  readonly vault: ProfileVault;
  /** For the backup, which has the decoys of the real profile. */
  readonly onDecoysAdded: () => Promise<void>;
  /**
   * Gets the records themselves, since the registry no longer has them by then.
   */
  readonly onDecoysRemoved: (decoys: readonly WalletRecord[]) => Promise<void>;
}

interface NewDecoys {
  readonly profileId: ProfileId;
  /** The profile is new too. */
  readonly isWholeProfile: boolean;
  readonly specs: readonly DecoySpec[];
  readonly onProgress?: ((created: number) => void) | undefined;
}

/**
 * During each wait the app may lock and another PIN load another profile. A change is about the profile that was loaded
 * when it was asked for, and is refused when that has changed before its turn.
 */
export class DuressServiceImpl implements DuressService {
  readonly #parts: DuressServiceParts;

  constructor(parts: DuressServiceParts) {
    this.#parts = parts;
  }

  async status(): Promise<DuressStatus> {
    const { activeProfile, changes, indexStore, storage, stores, vault } = this.#parts;
    const { id } = activeProfile;
    await changes.listLost();
    // Its owner can be back before a set-up has ended, and must not read "Off" of what is on a moment later.
    await changes.settled();
    const biometricsOn = await storage.isBiometricEnabled(vault.biometricKeyId(id));
    const index = await indexStore.read();
    const child = index.childOf(id);
    // 'off' means that decoys exist but no PIN opens them; 'none' means that there is no child
    // profile. The two lists compare in opposite directions: a wallet 'Rent' without a decoy is
    // `unhidden`, and a decoy 'My tron' whose wallet has gone is `leftOver`.
    return child === null
      ? DuressStatus.none.copyWith({ biometricsOn })
      : new DuressStatus({
          state: index.isActive(child) ? 'on' : 'off',
          decoys: stores.registry(child).all,
          unhidden: this.#withoutDecoy(id, child),
          leftOver: withoutNamesake(stores.registry(child).all, stores.registry(id).all),
          biometricsOn,
        });
  }

  mirrorable(): readonly WalletRecord[] {
    const { activeProfile, stores } = this.#parts;
    return stores.registry(activeProfile.id).all;
  }

  enable(
    { pin, turnOffBiometrics, walletIds }: NewDuressMode,
    onProgress?: (created: number) => void,
  ): Promise<void> {
    return this.#change(async (ownerId) => {
      const { factory, indexStore, secrets, stores } = this.#parts;
      // Keeps the order of the registry and drops ids that aren't in this profile, so a set of
      // unknown ids counts as an empty choice.
      const mirrored = this.mirrorable().filter(({ id }) => walletIds.has(id));
      const { activeWalletId } = stores.activeWallet(ownerId);
      const index = await indexStore.read();
      const slot = freeSlotOf(index);
      // Checked before anything is made, so a refusal leaves nothing to erase. The depth limit
      // lets the real profile have decoys and those have decoys, but no further level.
      if (
        mirrored.length === 0 ||
        slot === null ||
        index.childOf(ownerId) !== null ||
        index.depthOf(ownerId) >= 2
      ) {
        throw new DuressException();
      }

      const decoyId = newProfileId(index, secrets);
      // The ids are drawn before the wallets exist, because `#create` notes them first.
      const newId = await factory.idSource();
      // When the active wallet was not chosen, the first chosen one takes its part. `mirrored`
      // isn't empty here, so exactly one spec becomes active.
      const active = mirrored.find(({ id }) => id === activeWalletId) ?? mirrored[0];
      const specs = mirrored.map((wallet) => ({
        walletId: newId(wallet.coin),
        coin: wallet.coin,
        displayName: wallet.displayName,
        nameSetByUser: wallet.nameSetByUser,
        createdAt: wallet.createdAt,
        active: wallet === active,
      }));
      const decoys = await this.#create({ profileId: decoyId, isWholeProfile: true, specs, onProgress });
      await orRefuse('setup did not finish', async () => {
        // Comes before the PIN is let in, so that the PIN can't open a profile whose records are
        // still being written.
        await writeNewProfile(stores, {
          profileId: decoyId,
          ownerId,
          records: decoys.map(recordOf),
          activeWalletId: specs.find(({ active }) => active)?.walletId ?? null,
        });
        await letPinOpen(this.#parts, {
          pin,
          slot,
          decoyId,
          ownerId,
          turnOffBiometrics,
          // `open` and `close` get the latest index and not the one read above, which other steps
          // may have changed since.
          open: (latest) => latest.withChild(decoyId, ownerId, slot),
          // Takes the new child out again, and leaves the index as it is when the child never got
          // in.
          close: (latest) => (latest.exists(decoyId) ? latest.without(decoyId) : latest),
        });
      });
      await this.#signalAdded(ownerId);
    });
  }

  turnOn(pin: string, { turnOffBiometrics }: { readonly turnOffBiometrics: boolean }): Promise<void> {
    return this.#change(async (ownerId) => {
      const index = await this.#parts.indexStore.read();
      const decoyId = childOrRefuse(index, ownerId);
      const slot = freeSlotOf(index);
      // Refused when the decoys are on already, or when both duress slots are held.
      if (index.isActive(decoyId) || slot === null) {
        throw new DuressException();
      }
      await orRefuse('turning on did not finish', () =>
        letPinOpen(this.#parts, {
          pin,
          slot,
          decoyId,
          ownerId,
          turnOffBiometrics,
          open: (latest) => latest.activate(decoyId, slot),
          // Only deactivates, where `enable` removes the child: these decoys existed before the
          // call and have to outlast a failure.
          close: (latest) => (latest.isActive(decoyId) ? latest.deactivate(decoyId) : latest),
        }),
      );
    });
  }

  turnOff(): Promise<void> {
    return this.#change(async (ownerId) => {
      const { indexStore, vault } = this.#parts;
      const index = await indexStore.read();
      const decoyId = index.childOf(ownerId);
      // With no decoys, or with decoys that are off, nothing is done and nothing is refused.
      if (decoyId !== null && index.isActive(decoyId)) {
        await indexStore.change((latest) => latest.deactivate(decoyId));
        // Uses the index from before the change, which still tells the slots that were held. They
        // include the slot of decoys that the decoys have.
        await freeSlots(vault, index.slotsHeldBy(decoyId));
      }
    });
  }

  changeDuressPin(pin: string): Promise<void> {
    return this.#change(async (ownerId) => {
      const { indexStore, vault } = this.#parts;
      const index = await indexStore.read();
      const slot = index.slotOf(childOrRefuse(index, ownerId));
      // Decoys that are off hold no slot, so there is no PIN to change.
      if (slot === null) {
        throw new DuressException();
      }
      // Written over the slot in use, so the index stays as it is and the old PIN stops working.
      await vault.writeSlot(slot, pin);
    });
  }

  addDecoy(coin: CoinType): Promise<void> {
    return this.#change(async (ownerId) => {
      const { clock, factory, indexStore, stores } = this.#parts;
      const decoyId = childOrRefuse(await indexStore.read(), ownerId);
      const walletId = (await factory.idSource())(coin);
      // The lock screen may name one that has none yet.
      const unhidden = this.#withoutDecoy(ownerId, decoyId).find((wallet) => wallet.coin === coin);
      // A wallet of this coin without a decoy lends its name and date, so that the two count as a
      // pair. Otherwise the registry suggests a name and the clock gives the date.
      const spec = {
        walletId,
        coin,
        displayName: unhidden?.displayName ?? stores.registry(decoyId).suggestDisplayName(coin),
        nameSetByUser: unhidden?.nameSetByUser ?? false,
        createdAt: unhidden?.createdAt ?? clock.now(),
        active: false,
      };
      // `isWholeProfile` is false, so the note covers this one wallet and not the decoys that are
      // there already.
      const decoys = await this.#create({ profileId: decoyId, isWholeProfile: false, specs: [spec] });
      await orRefuse('setup did not finish', () => listDecoys(stores, decoyId, decoys.map(recordOf)));
      // After the listing, as only a listed decoy can be moved to the place of its wallet.
      await arrangeDecoys(stores, ownerId, decoyId);
      await this.#signalAdded(ownerId);
    });
  }

  removeDecoy(walletId: string): Promise<void> {
    return this.#change(async (ownerId) => {
      const { changes, indexStore, stores } = this.#parts;
      const decoyId = childOrRefuse(await indexStore.read(), ownerId);
      const record = stores.registry(decoyId).byId(walletId);
      // The last decoy can't go this way, since the duress PIN would then open an empty profile.
      // `deleteDecoys` removes the profile as a whole.
      if (!record || stores.registry(decoyId).all.length < 2) {
        throw new DuressException();
      }
      await this.#whileNothingOpens(ownerId, async () => {
        // Noted before the record goes, because afterwards the registry no longer tells which
        // wallet is left to erase.
        await changes.note([{ profileId: decoyId, isWholeProfile: false, walletIds: [walletId] }]);
        await orRefuse('a wallet could not be removed', async () => {
          try {
            await stores.registry(decoyId).remove(walletId);
          } catch (error) {
            // Listed again, it isn't erased.
            await tryDuressStep('a wallet was not listed again', () => stores.registry(decoyId).add(record));
            // Thrown on even when the record is back in the list, so that the caller learns of the
            // failure and no removal is signalled.
            throw error;
          }
        });
        await tryDuressStep('the next active wallet was not stored', async () => {
          const activeWallet = stores.activeWallet(decoyId);
          // The wallet that went may have been the active one. `null` means that there is no new
          // choice to store.
          const next = activeWallet.reconcile();
          if (next !== null) {
            await activeWallet.write(next);
          }
        });
      });
      await this.#signalRemoved(ownerId, [record]);
    });
  }

  deleteDecoys(): Promise<void> {
    return this.#change(async (ownerId) => {
      const { changes, indexStore, stores } = this.#parts;
      const index = await indexStore.read();
      const decoyId = index.childOf(ownerId);
      // Nothing to delete counts as done, so this can be called again.
      if (decoyId === null) {
        return;
      }
      // The decoys have to be turned off first, as their PIN would otherwise lose its profile
      // while it still opens it.
      if (index.isActive(decoyId)) {
        throw new DuressException();
      }
      // Read before the profile goes, for the signal to the backup afterwards.
      const decoys = stores.registry(decoyId).all;
      await this.#whileNothingOpens(ownerId, () => changes.removeProfile(decoyId));
      await this.#signalRemoved(ownerId, decoys);
    });
  }

  renameDecoysOf(
    { coin, displayName }: Pick<WalletRecord, 'coin' | 'displayName'>,
    newName: string,
  ): Promise<void> {
    return this.#change(async (ownerId) => {
      const { indexStore, stores } = this.#parts;
      // Covers the decoys of decoys too, so that the names agree on each level. They are found by
      // coin and old name, so the caller has to pass the record as it was before the rename.
      for (const id of (await indexStore.read()).descendantsOf(ownerId)) {
        const registry = stores.registry(id);
        const decoy = registry.forCoin(coin).find((wallet) => wallet.displayName === displayName);
        if (decoy) {
          await registry.rename(decoy.id, newName);
        }
      }
      // In a decoy, a name that is taken back would tell that it means something here.
      if (ProfileId.isReal(ownerId)) {
        await stores.hideAliasNames();
      }
    });
  }

  deleteAll(): Promise<void> {
    // Goes straight to `DecoyChanges`, without the profile check of `#change`, since it isn't
    // about the loaded profile alone.
    return this.#parts.changes.removeAll();
  }

  restoreDecoys(specs: readonly DecoyRestoreSpec[]): Promise<readonly RestoredDecoy[]> {
    const { activeProfile, changes } = this.#parts;
    // `isDecoy` is read when the turn comes and not when the restore was asked for. Behind a
    // duress PIN the answer is an empty list and not a refusal, so nothing there hints at other
    // decoys.
    return changes.run(async () =>
      activeProfile.isDecoy || specs.length === 0 ? [] : restoreDecoys(this.#parts, specs),
    );
  }

  async decoyKeyMaterial(walletId: string): Promise<WalletKeyMaterial> {
    const { activeProfile, factory, indexStore, stores } = this.#parts;
    const { id } = activeProfile;
    const decoyId = childOrRefuse(await indexStore.read(), id);
    // Only decoys directly under the loaded profile pass. The id of a real wallet is refused, and
    // so is one from a deeper level.
    if (!stores.registry(decoyId).byId(walletId)) {
      throw new DuressException();
    }
    return factory.keyMaterial(walletId);
  }

  async decoysLostWithLastWallet(): Promise<number> {
    const { activeProfile, changes, indexStore, stores } = this.#parts;
    // Only the last real wallet takes decoys along, so two or more give 0, and so does an empty
    // list.
    if (activeProfile.isDecoy || this.mirrorable().length !== 1) {
      return 0;
    }
    await changes.listLost();
    const index = await indexStore.read();
    // Counts all levels: eight decoys that have three decoys themselves give 11.
    const counts = index.descendantsOf(ProfileId.real).map((id) => stores.registry(id).all.length);
    return counts.reduce((sum, count) => sum + count, 0);
  }

  async pinIsFree(pin: string): Promise<boolean> {
    const { activeProfile, indexStore, vault } = this.#parts;
    const { id } = activeProfile;
    const taken = await vault.clash(pin);
    if (taken === null) {
      return true;
    }
    const index = await indexStore.read();
    const child = index.childOf(id);
    // `taken` is the slot that the PIN opens. If that is the slot of this profile's decoys, the
    // PIN may be chosen again; any other slot makes it taken.
    return child !== null && index.slotOf(child) === taken;
  }

  verifyOwnPin(pin: string): Promise<boolean> {
    return this.#parts.vault.verifyLoaded(pin);
  }

  pinRetryAfter(): number {
    return this.#parts.storage.pinAttempts.retryAfter;
  }

  turnOffBiometrics(): Promise<void> {
    const { activeProfile, vault } = this.#parts;
    return vault.setBiometrics(activeProfile.id, false);
  }

  #withoutDecoy(ownerId: ProfileId, decoyId: ProfileId): readonly WalletRecord[] {
    const { stores } = this.#parts;
    return withoutNamesake(stores.registry(ownerId).all, stores.registry(decoyId).all);
  }

  #change(change: (ownerId: ProfileId) => Promise<void>): Promise<void> {
    const { activeProfile, changes } = this.#parts;
    // Read when the change is asked for and not inside `run`. Read there, it would be compared
    // with itself, and a change could land in the wrong profile.
    const { id } = activeProfile;
    return changes.run(async () => {
      this.#requireLoaded(id);
      await change(id);
    });
  }

  #requireLoaded(id: ProfileId): void {
    if (id !== this.#parts.activeProfile.id) {
      throw new DuressException();
    }
  }

  /** Another profile loads only after that, so no wallet that goes is open. Refused while the engines are in use. */
  async #whileNothingOpens(ownerId: ProfileId, change: () => Promise<void>): Promise<void> {
    const { factory, session } = this.#parts;
    // Asked before queueing, so a removal is refused at once and doesn't wait for the engines.
    if (factory.engineInUse) {
      throw new DuressException();
    }
    await session.changeSession(async () => {
      // Checked a second time, because another profile may have loaded while this waited for the
      // session.
      this.#requireLoaded(ownerId);
      await change();
    });
  }

  #create({ isWholeProfile, onProgress, profileId, specs }: NewDecoys): Promise<readonly CreatedDecoy[]> {
    const { changes, factory, session } = this.#parts;
    const walletIds = specs.map(({ walletId }) => walletId);
    return orRefuse('wallets could not be created', async () => {
      // All ids are noted before the first wallet is made. If the third of eight fails, the two
      // that exist are known and can be erased.
      await changes.note([{ profileId, isWholeProfile, walletIds }]);
      // After a lock the owner's wallet can be opening, and the engines are not to be had meanwhile.
      await session.changesSettled();
      return factory.create(profileId, specs, onProgress);
    });
  }

  async #signalAdded(ownerId: ProfileId): Promise<void> {
    // Decoys made behind a duress PIN are not reported, as the backup has only those of the real
    // profile.
    if (ProfileId.isReal(ownerId)) {
      await tryDuressStep('backup not updated', this.#parts.onDecoysAdded);
    }
  }

  async #signalRemoved(ownerId: ProfileId, decoys: readonly WalletRecord[]): Promise<void> {
    if (ProfileId.isReal(ownerId)) {
      await tryDuressStep('backup not updated', () => this.#parts.onDecoysRemoved(decoys));
    }
  }
}

/** Those that the other list lacks. */
function withoutNamesake(
  wallets: readonly WalletRecord[],
  others: readonly WalletRecord[],
): readonly WalletRecord[] {
  // Coin and name both have to agree: a tron decoy 'Rent' doesn't stand for a zano wallet 'Rent'.
  // One namesake is enough for several wallets of the same coin and name.
  return wallets.filter(
    ({ coin, displayName }) =>
      !others.some((other) => other.coin === coin && other.displayName === displayName),
  );
}

/** Lists show it as if it had been opened, as every other wallet has been. */
function recordOf({ addresses, spec }: CreatedDecoy): NewWalletRecord {
  const { coin, createdAt, displayName, nameSetByUser, walletId } = spec;
  // The addresses come from the wallet just made. It starts with a balance of zero, and it has no
  // passphrase, unlike a restored decoy, which may have one.
  return {
    id: walletId,
    coin,
    createdAt,
    displayName,
    nameSetByUser,
    ...addresses,
    balanceAtomic: 0n,
    hasPassphrase: false,
  };
}

/**
 * For changes that need decoys to work on; without a child profile they are refused.
 */
function childOrRefuse(index: ProfileIndex, ownerId: ProfileId): ProfileId {
  const child = index.childOf(ownerId);
  if (child === null) {
    throw new DuressException();
  }
  return child;
}

/** Of those for duress PINs. */
function freeSlotOf({ slots }: ProfileIndex): number | null {
  // Slot 0 is left out, as it holds the real profile's PIN. With slot 1 held the answer is 2, and
  // with both held it is `null`, so there can be two duress PINs at most.
  return [1, 2].find((slot) => slots[slot] === null) ?? null;
}
