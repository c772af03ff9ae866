import { base64urlnopad } from '@scure/base';
import type { DeviceClock } from '#/platform/clock/device_clock';
import type { SecureRandom } from '../../crypto/secure_random';
import { AppLogger } from '../../utils/logger';
import { AccountKeyset } from '../format/account_keyset';
import { canonicalJsonBytes } from '../format/json/canonical_json';
import type { BackupKeysetStore } from '../seeds/backup_keyset_store';
import type { BackupGenerationStore } from '../transport/backup_generation_store';
import type { RemoteSnapshot } from './remote_snapshot';
import type { SyncStateStore } from './sync_state_store';

interface KeysetTools {
  readonly keysets: BackupKeysetStore;
  readonly store: Pick<BackupGenerationStore, 'putImmutable'>;
  readonly clock: Pick<DeviceClock, 'now'>;
  readonly random: SecureRandom;
  readonly states: Pick<SyncStateStore, 'read'>;
}

/** Sees to it that what is sealed from now on opens for every device of the account. */
export async function ensureKeyset(tools: KeysetTools, snapshot: RemoteSnapshot): Promise<void> {
  const { keysets, states } = tools;
  const { keysetRefs, keysets: held } = snapshot;
  // After a removal that broke off the account may list a key that this device is about to delete there.
  const retired = new Set((await states.read()).doomed?.keysets);
  const isInUse = ({ keysetId }: AccountKeyset) => keysetRefs.has(keysetId) && !retired.has(keysetId);
  const current = await keysets.read();
  try {
    if (current && isInUse(current)) {
      return;
    }
    // Another device may have taken a wallet out of the backup for good. The old key then opens what had to go, so it
    // must not get into the account again.
    const [listed] = held.filter(isInUse).sort(oldestFirst);
    if (listed) {
      await keysets.write(listed);
      const { keysetId } = listed;
      AppLogger.i(
        current
          ? `CloudBackup: keyset ${current.keysetId} was retired by the account; moved to ${keysetId}.`
          : `CloudBackup: using the account's keyset ${keysetId}.`,
      );
      return;
    }
    // Those that are listed can't be read, or not yet: ours may be a retired one.
    const isOurs = current !== null && keysetRefs.size === 0 && !retired.has(current.keysetId);
    const keyset = isOurs ? current : newKeyset(tools);
    try {
      await uploadKeyset(tools, keyset);
      if (!isOurs) {
        await keysets.write(keyset);
        AppLogger.i(`CloudBackup: created keyset ${keyset.keysetId}.`);
      }
    } finally {
      keyset.destroy();
    }
  } finally {
    current?.destroy();
  }
}

export function newKeyset({ clock, random }: Pick<KeysetTools, 'clock' | 'random'>): AccountKeyset {
  return AccountKeyset.generate(`ks_${base64urlnopad.encode(random(12))}`, clock.now(), random);
}

/** A new device has nothing but this object to open the backup with. */
export async function uploadKeyset(
  { store }: Pick<KeysetTools, 'store'>,
  keyset: AccountKeyset,
): Promise<void> {
  const bytes = canonicalJsonBytes(keyset.toStorageJson());
  try {
    await store.putImmutable('keyset', keyset.keysetId, bytes);
    AppLogger.i(`CloudBackup: uploaded keyset ${keyset.keysetId}.`);
  } finally {
    bytes.fill(0);
  }
}

function oldestFirst(a: AccountKeyset, b: AccountKeyset): number {
  return a.createdAtMs - b.createdAtMs || (a.keysetId < b.keysetId ? -1 : 1);
}
