/*
 * Brings decoys of a backup back into the decoy profile of the real one, leaving out those whose
 * coin and address its list already has. Each missing one gets the present name of its real wallet
 * and a new id. The ids are noted before any wallet is made, then the wallets are listed, and a
 * new profile enters the index last. A failure while making or listing reaches the caller as a
 * `DuressException`.
 */
import { type AddressRules, addressRules } from '#/core/address/address_rules';
import { sameAddress } from '#/core/address/same_address';
import { recordOfRestored } from '#/core/lifecycle/unseen/record_of_restored';
import { ProfileId } from '#/core/profile/profile_id';
import type { ProfileIndexStore } from '#/core/profile/profile_index_store';
import type { ProfileVault } from '#/core/profile/profile_vault';
import type { WalletRecord } from '#/core/registry/wallet_record';
import type { SecretGenerator } from '#/core/security/secret_generator';
import type { SecureStorage } from '#/core/storage/secure_storage';
import type { DecoyRestoreSpec, RestoredDecoy } from '../domain/decoy_restore_spec';
import { arrangeDecoys } from './arrange_decoys';
import type { DecoyChanges } from './decoy_changes';
import type { DecoyFactory } from './decoy_factory';
import { listDecoys } from './list_decoys';
import { newProfileId } from './new_profile_id';
import { orRefuse } from './or_refuse';
import type { ProfileStores } from './profile_stores';
import { writeNewProfile } from './write_new_profile';

interface RestoreServices {
  readonly changes: DecoyChanges;
  readonly factory: DecoyFactory;
  readonly indexStore: ProfileIndexStore;
  readonly secrets: SecretGenerator;
  readonly storage: SecureStorage;
  readonly stores: ProfileStores;
  readonly vault: ProfileVault;
}

/** Puts those that are missing into the decoy profile of the real one. Where there is none, it is made, without a PIN. */
export async function restoreDecoys(
  services: RestoreServices,
  specs: readonly DecoyRestoreSpec[],
): Promise<readonly RestoredDecoy[]> {
  const { changes, factory, indexStore, secrets, storage, stores, vault } = services;
  const index = await indexStore.read();
  const child = index.childOf(ProfileId.real);
  // A new id stays unknown to the index until the last step, so after a failed run `childOf` still
  // finds no child and the next run draws another id.
  const profileId = child ?? newProfileId(index, secrets);
  const known = stores.registry(profileId).all;
  const newId = await factory.idSource();
  const missing = await withoutKnown(specs, known);
  const real = stores.registry(ProfileId.real).all;
  const wallets = missing.map((spec) => ({ spec: namedAsItsWallet(spec, real), walletId: newId(spec.coin) }));
  if (wallets.length === 0) {
    return [];
  }

  const walletIds = wallets.map(({ walletId }) => walletId);
  const restored = await orRefuse('wallets could not be restored', async () => {
    // Has to come before the wallets are made: if the app ends in between, their ids are already
    // on record. Without a child, the whole profile is noted with them.
    await changes.note([{ profileId, isWholeProfile: child === null, walletIds }]);
    return factory.restore(profileId, wallets);
  });
  const [first] = restored;
  if (!first) {
    return [];
  }
  const records = restored.map(({ address, spec, walletId }) => recordOfRestored(spec, walletId, address));
  await orRefuse('restore did not finish', async () => {
    // An existing decoy profile only gets a longer list: its active wallet, biometrics and place
    // in the index stay as they are.
    if (child !== null) {
      await listDecoys(stores, child, records);
      return;
    }
    const ownerId = ProfileId.real;
    await writeNewProfile(stores, { profileId, ownerId, records, activeWalletId: first.walletId });
    await storage.setBiometricEnabled(vault.biometricKeyId(profileId), false);
    // Changes the latest index, not the one read at the start, which may be out of date after so
    // many waits.
    await indexStore.change((latest) => latest.withChild(profileId, ownerId));
  });
  // Outside `orRefuse`, because the wallets are listed by now and a `DuressException` would say
  // that all is as before.
  await arrangeDecoys(stores, ProfileId.real, profileId);
  return restored;
}

/** A decoy has the date of the wallet that it stands for, which may have got another name since the backup of the decoy. */
function namedAsItsWallet(spec: DecoyRestoreSpec, real: readonly WalletRecord[]): DecoyRestoreSpec {
  // The name cannot serve to match, as it may have changed. A decoy saved as "Savings" with
  // `createdAt` 1000 comes back as "Rent" if the real wallet of that coin and date is now called
  // so; without such a wallet it stays "Savings".
  const wallet = real.find(({ coin, createdAt }) => coin === spec.coin && createdAt === spec.createdAt);
  const { displayName, nameSetByUser } = wallet ?? spec;
  return spec.copyWith({ displayName, nameSetByUser });
}

async function withoutKnown(
  specs: readonly DecoyRestoreSpec[],
  known: readonly WalletRecord[],
): Promise<readonly DecoyRestoreSpec[]> {
  const missing: DecoyRestoreSpec[] = [];
  for (const spec of specs) {
    const rules = await addressRules[spec.coin.name]();
    if (!known.some((wallet) => isSame(rules, wallet, spec))) {
      missing.push(spec);
    }
  }
  return missing;
}

function isSame(
  rules: AddressRules,
  { coin, receiveAddress }: WalletRecord,
  spec: DecoyRestoreSpec,
): boolean {
  // The coin is compared first, as the rules are those of the spec's coin. A listed wallet without
  // an address matches nothing.
  return (
    coin === spec.coin && receiveAddress !== null && sameAddress(rules, receiveAddress, spec.expectedAddress)
  );
}
