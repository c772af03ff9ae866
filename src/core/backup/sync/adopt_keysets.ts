import { errorType } from '../../utils/error_type';
import { AppLogger } from '../../utils/logger';
import { AccountKeyset } from '../format/account_keyset';
import { decodeJsonBytes } from '../format/json/decode_json_bytes';
import { wipeKeysets } from '../format/wipe_keysets';
import type { BackupKeysetStore } from '../seeds/backup_keyset_store';
import type { BackupGenerationStore } from '../transport/backup_generation_store';
import { CloudStoreException } from '../transport/cloud_store_exception';

interface AdoptedKeysets {
  /** Ids of those that are new to this device. */
  readonly adopted: readonly string[];
  /** Ids of those that are damaged, or not whole yet. The next sync asks for them again. */
  readonly unreadable: readonly string[];
}

/** Takes the account's keysets over. A new device has no other way to open its backups. */
export async function adoptKeysets(
  ids: Iterable<string>,
  { keysets, store }: { readonly keysets: BackupKeysetStore; readonly store: BackupGenerationStore },
): Promise<AdoptedKeysets> {
  const known = await keysets.readAll();
  const held = new Set(known.map(({ keysetId }) => keysetId));
  wipeKeysets(known);
  const adopted: string[] = [];
  const unreadable: string[] = [];
  for (const id of ids) {
    if (held.has(id)) {
      continue;
    }
    const keyset = await fetchKeyset(id, store);
    if (keyset) {
      await keysets.addKnown(keyset);
      adopted.push(id);
      AppLogger.i(`CloudBackup: adopted keyset ${id}.`);
    } else {
      unreadable.push(id);
    }
  }
  return { adopted, unreadable };
}

/** Null for one that can't be read. Throws when the account can't be reached. */
async function fetchKeyset(id: string, store: BackupGenerationStore): Promise<AccountKeyset | null> {
  let bytes: Uint8Array | null = null;
  try {
    ({ bytes } = await store.fetchByStableId('keyset', id));
    const keyset = AccountKeyset.fromStorageJson(decodeJsonBytes(bytes));
    if (keyset.keysetId === id) {
      return keyset;
    }
    AppLogger.w(`CloudBackup: remote keyset ${id} carries id ${keyset.keysetId}; ignored`);
  } catch (error) {
    if (error instanceof CloudStoreException && !isAboutObject(error)) {
      throw error;
    }
    // Its text may quote the key.
    AppLogger.w(`CloudBackup: remote keyset ${id} unreadable (${errorType(error)})`);
  } finally {
    bytes?.fill(0);
  }
  return null;
}

/** Whether only this object is missing or damaged, while the account is well. */
function isAboutObject({ kind }: CloudStoreException): boolean {
  return kind === 'notFound' || kind === 'corrupt';
}
