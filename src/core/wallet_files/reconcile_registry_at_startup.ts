import { StorageMessages } from '#/l10n/storage_messages';
import type { Device } from '#/platform/device';
import { ProfileId } from '../profile/profile_id';
import type { WalletRegistry } from '../registry/wallet_registry';
import type { SecureStorage } from '../storage/secure_storage';
import type { StorageLoss, StorageLosses } from '../storage/storage_losses';
import { AppLogger } from '../utils/logger';
import { listAgain } from './list_again';
import { keepWalletOwners, readWalletOwner } from './wallet_owners';
import { readWalletTraces, type WalletTraces } from './wallet_traces';
import { walletsOfDecoys } from './wallets_of_decoys';

interface WalletStores {
  /** The loaded one. */
  readonly profileId: ProfileId;
  /** Of the loaded profile. */
  readonly registry: WalletRegistry;
  readonly storage: SecureStorage;
  readonly device: Pick<Device, 'files' | 'preferences'>;
  readonly losses: Pick<StorageLosses, 'report'>;
  /** The app started without any preferences, so that wallets which aren't listed may be lost ones. */
  readonly isListLost: boolean;
}

/**
 * Makes the loaded profile's list agree with the wallets that the device has, and tells what is missing. It deletes no
 * file, no password, and no PIN that wallets may still need: what is missing now can be back at the next start, which
 * then finds everything as it was.
 */
export async function reconcileRegistryAtStartup(stores: WalletStores): Promise<void> {
  const { device, isListLost, losses, profileId, registry, storage } = stores;
  let traces: WalletTraces;
  let hasPin: boolean;
  let areSecretsLost: boolean;
  let unlisted: readonly string[];
  try {
    traces = await readWalletTraces(storage, device.files);
    hasPin = await storage.hasPin('primary');
    // The places of the duress PINs outlive the PIN of a first wallet that failed, but not the loss of all secrets.
    areSecretsLost = !hasPin && !(await storage.hasPin('s1'));
    const decoys = walletsOfDecoys(device.preferences);
    await keepWalletOwners(storage, decoys, traces.passwords);
    unlisted = await unlistedWallets(stores, traces, decoys);
  } catch (error) {
    AppLogger.w(`Registry: left as it is — ${error}`);
    return;
  }
  // Without a PIN it is a first wallet whose creation was interrupted: nobody could unlock it.
  const openable = unlisted.filter(
    (id) => traces.passwords.has(id) && traces.files.has(id) && (hasPin || id.startsWith('primary_')),
  );
  const listedAgain = await listAgain(device.files, () => registry, openable);
  for (const id of listedAgain) {
    AppLogger.w(`Registry: listed "${id}" again.`);
  }
  const gone = await setGoneWalletsAside(registry, traces);
  const isEmpty = registry.all.length + traces.passwords.size + traces.files.size === 0;
  if (ProfileId.isReal(profileId) && hasPin && isEmpty) {
    await storage.deleteWalletCredentials('primary');
    AppLogger.w('Registry: no wallets; cleared the app PIN that was left.');
  }

  const known = [...registry.all.map(({ id }) => id), ...(isListLost ? unlisted : [])];
  const isEverythingGone = gone > 0 && areSecretsLost;
  // Where no wallet can be unlocked, nobody is asked for a PIN, by which he could show that he is the owner.
  const canUnlock = hasPin && registry.all.some(({ id }) => traces.passwords.has(id));
  const tell = (loss: StorageLoss) => losses.report(loss, canUnlock ? profileId : null);
  if (listedAgain.length > 0) {
    tell(StorageMessages.listLost);
  }
  if (isEverythingGone || known.some((id) => traces.passwords.has(id) && !traces.files.has(id))) {
    tell(StorageMessages.filesLost);
  }
  if (isEverythingGone || known.some((id) => traces.files.has(id) && !traces.passwords.has(id))) {
    tell(StorageMessages.passwordsLost);
  }
}

/** Those of the loaded profile that no list has. */
async function unlistedWallets(
  { profileId, registry, storage }: WalletStores,
  { passwords, files }: WalletTraces,
  decoys: ReadonlyMap<string, ProfileId>,
): Promise<readonly string[]> {
  const isListed = (id: string) => decoys.has(id) || registry.byId(id) !== null;
  const unlisted = [...new Set([...passwords, ...files])].filter((id) => !isListed(id));
  const owners = await Promise.all(unlisted.map((id) => readWalletOwner(storage, id)));
  return unlisted.filter((_, index) => owners[index] === profileId);
}

/** A wallet that has neither file nor password. Answers how many there were. */
async function setGoneWalletsAside(
  registry: WalletRegistry,
  { passwords, files }: WalletTraces,
): Promise<number> {
  const gone = registry.all.filter(({ id }) => !passwords.has(id) && !files.has(id));
  for (const { id } of gone) {
    await registry.setAside(id);
    AppLogger.w(`Registry: dropped "${id}" — no stored credentials.`);
  }
  return gone.length;
}
