import type { ActiveProfile } from '#/core/profile/active_profile';
import { ProfileId } from '#/core/profile/profile_id';
import type { ProfileIndex } from '#/core/profile/profile_index';
import type { ProfileIndexStore } from '#/core/profile/profile_index_store';
import type { ProfilePaths } from '#/core/profile/profile_paths';
import type { ProfilePreferences } from '#/core/profile/profile_preferences';
import type { ProfileVault } from '#/core/profile/profile_vault';
import { WalletRegistry } from '#/core/registry/wallet_registry';
import type { SecureStorage } from '#/core/storage/secure_storage';
import { listAgain } from '#/core/wallet_files/list_again';
import { readWalletOwner } from '#/core/wallet_files/wallet_owners';
import { readWalletTraces, walletsWithFile } from '#/core/wallet_files/wallet_traces';
import type { FileSystem } from '#/platform/files/file_system';
import { Turns } from '#/toolkit/turns';
import { eraseDecoyWallet } from './erase_decoy_wallet';
import { freeSlots } from './free_slots';
import type { ProfileStores } from './profile_stores';
import { tryDuressStep } from './try_duress_step';
import { readUnfinishedDecoys, type UnfinishedDecoys, writeUnfinishedDecoys } from './unfinished_decoys';

interface DecoyChangesParts {
  readonly activeProfile: ActiveProfile;
  readonly files: FileSystem;
  readonly indexStore: ProfileIndexStore;
  readonly paths: ProfilePaths;
  readonly preferences: ProfilePreferences;
  readonly storage: SecureStorage;
  readonly stores: ProfileStores;
  readonly vault: ProfileVault;
}

/**
 * Runs changes of the decoys, one after the other. A change notes what it makes or erases before it begins. What is
 * noted and stands in no profile's list is erased after the change, whether it succeeded or not; where the app ended
 * before, its next start does that. So the lists and the index decide, and nothing stays that neither has.
 */
export class DecoyChanges {
  readonly #parts: DecoyChangesParts;
  readonly #turns = new Turns();
  #listed: Promise<void> | null = null;

  constructor(parts: DecoyChangesParts) {
    this.#parts = parts;
  }

  run<T>(change: () => Promise<T>): Promise<T> {
    return this.#turns.take(async () => {
      await this.#eraseRemains();
      try {
        return await change();
      } finally {
        await this.#eraseRemains();
      }
    });
  }

  /** Resolves when the changes that were asked for have ended. */
  settled(): Promise<void> {
    return this.#turns.settled();
  }

  /** Erases what an earlier run of the app has left. Never fails. */
  finishEarlier(): Promise<void> {
    return this.run(async () => {});
  }

  /**
   * Lists what the lists of decoy profiles have lost, once in a run of the app: nobody may erase a wallet that he wasn't
   * shown, and there may be money in it. A loaded profile does that by itself.
   */
  listLost(): Promise<void> {
    this.#listed ??= this.run(() => this.#listLost()).catch((error) => {
      this.#listed = null;
      throw error;
    });
    return this.#listed;
  }

  /** Removes every decoy profile with all that it has. */
  removeAll(): Promise<void> {
    return this.run(async () => {
      const decoyId = (await this.#parts.indexStore.read()).childOf(ProfileId.real);
      if (decoyId !== null) {
        await this.removeProfile(decoyId);
      }
    });
  }

  /** This and the next one belong inside of `run`. */
  async note(unfinished: readonly UnfinishedDecoys[]): Promise<void> {
    const { storage } = this.#parts;
    await writeUnfinishedDecoys(storage, [...(await readUnfinishedDecoys(storage)), ...unfinished]);
  }

  /** Takes the profile and its own decoys out of the index, and so lets them be erased. */
  async removeProfile(id: ProfileId): Promise<void> {
    const { indexStore, vault } = this.#parts;
    const index = await indexStore.read();
    const profiles = [id, ...index.descendantsOf(id)];
    await this.note(
      await Promise.all(
        profiles.map(async (profileId) => ({
          profileId,
          isWholeProfile: true,
          walletIds: await this.#walletsOf(profileId),
        })),
      ),
    );
    await indexStore.change((latest) => (latest.exists(id) ? latest.without(id) : latest));
    await freeSlots(vault, index.slotsHeldBy(id));
  }

  async #listLost(): Promise<void> {
    const { files, indexStore, storage, stores } = this.#parts;
    const decoys = (await indexStore.read()).descendantsOf(ProfileId.real);
    for (const id of decoys) {
      const { files: withFile, passwords } = await readWalletTraces(storage, files);
      const isLost = (walletId: string) =>
        passwords.has(walletId) && withFile.has(walletId) && !this.#listOf(id).includes(walletId);
      const lost = (await this.#walletsOf(id)).filter(isLost);
      if (lost.length > 0) {
        await tryDuressStep('a list could not be stored', () =>
          listAgain(files, () => stores.registry(id), lost),
        );
      }
    }
  }

  /** Those that its list has lost, too. */
  async #walletsOf(id: ProfileId): Promise<readonly string[]> {
    const { storage } = this.#parts;
    const { withFilePath, withPassword } = await storage.storedWallets();
    const stored = [...new Set([...withFilePath, ...withPassword])];
    const owners = await Promise.all(stored.map((walletId) => readWalletOwner(storage, walletId)));
    const own = stored.filter((_, index) => owners[index] === id);
    return [...new Set([...this.#listOf(id), ...own])];
  }

  async #eraseRemains(): Promise<void> {
    await tryDuressStep('unfinished changes could not be ended', async () => {
      const { indexStore, storage } = this.#parts;
      const unfinished = await readUnfinishedDecoys(storage);
      if (unfinished.length === 0) {
        return;
      }
      const index = await indexStore.read();
      const left: UnfinishedDecoys[] = [];
      // A decoy's own decoys go before it.
      for (const change of unfinished.toReversed()) {
        const remains = await this.#erase(change, index);
        if (remains) {
          left.unshift(remains);
        }
      }
      await writeUnfinishedDecoys(storage, left);
    });
  }

  /** Answers what still has to go, and nothing else: a list that loses a wallet later must not cost it. */
  async #erase(change: UnfinishedDecoys, index: ProfileIndex): Promise<UnfinishedDecoys | null> {
    const { biometricsOf, isWholeProfile, profileId, walletIds } = change;
    if (biometricsOf !== undefined) {
      const isSettled = index.isActive(profileId) || (await this.#putBiometricsBack(biometricsOf));
      return isSettled ? null : change;
    }
    const { activeProfile, files, storage, stores } = this.#parts;
    const isProfileGone = isWholeProfile && !index.exists(profileId);
    if (isProfileGone && (profileId === activeProfile.id || (await this.#isPasswordMissing(profileId)))) {
      return change;
    }
    // An empty list may be a lost one.
    if (
      index.exists(profileId) &&
      (this.#listOf(profileId).length === 0 || this.#registryOf(profileId).isDamaged)
    ) {
      return change;
    }
    const standing = [ProfileId.real, ...index.descendantsOf(ProfileId.real)];
    const lists = isProfileGone ? standing : [...standing, profileId];
    const listed = new Set(lists.flatMap((id) => this.#listOf(id)));
    const remains: string[] = [];
    for (const walletId of walletIds.filter((id) => !listed.has(id))) {
      const isErased = await tryDuressStep('a wallet could not be removed', () =>
        eraseDecoyWallet({ files, storage }, profileId, walletId),
      );
      if (!isErased) {
        remains.push(walletId);
      }
      if (!isProfileGone) {
        await stores.purgeWallet(profileId, walletId);
      }
    }
    const hasData = isProfileGone && !(await this.#eraseData(profileId));
    return hasData || remains.length > 0 ? { ...change, walletIds: remains } : null;
  }

  #putBiometricsBack(id: ProfileId): Promise<boolean> {
    const { storage, vault } = this.#parts;
    return tryDuressStep('biometrics not put back', () =>
      storage.setBiometricEnabled(vault.biometricKeyId(id), true),
    );
  }

  /**
   * Wallets are listed after their passwords are stored, and lose them after their files. So the secrets are older than
   * the list: a copy from the time of the set-up, for which newer ones may be put back.
   */
  async #isPasswordMissing(id: ProfileId): Promise<boolean> {
    const { files, storage } = this.#parts;
    const [{ withPassword }, withFile] = await Promise.all([storage.storedWallets(), walletsWithFile(files)]);
    return this.#listOf(id).some((walletId) => withFile.has(walletId) && !withPassword.has(walletId));
  }

  async #eraseData(id: ProfileId): Promise<boolean> {
    const { paths, preferences, storage } = this.#parts;
    let isDone = true;
    for (const erase of [
      () => preferences.purge(id),
      () => paths.deleteProfileFiles(id),
      () => storage.delete(`wallet_biometric_${id}`),
    ]) {
      const isErased = await tryDuressStep('profile data not fully removed', erase);
      isDone &&= isErased;
    }
    return isDone;
  }

  #listOf(id: ProfileId): readonly string[] {
    return this.#registryOf(id).all.map((record) => record.id);
  }

  #registryOf(id: ProfileId): WalletRegistry {
    return new WalletRegistry(this.#parts.preferences.view(id));
  }
}
