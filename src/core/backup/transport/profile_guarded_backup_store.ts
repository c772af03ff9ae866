import type { Listenable } from '#/toolkit/change_notifier';
import type { BackupGenerationStore } from './backup_generation_store';
import type { CloudProvider } from './cloud_provider';
import { CloudStoreException } from './cloud_store_exception';
import type { RemoteObjectKind } from './remote_object_ref';

/**
 * Nobody reaches the account while a decoy profile is loaded, and calls that a change of profile overtakes fail at once:
 * the change waits for whoever made them.
 */
export class ProfileGuardedBackupStore implements BackupGenerationStore {
  readonly #inner: BackupGenerationStore;
  readonly #decoyLoaded: () => boolean;
  readonly #changes: Listenable | null;

  /** `changes` says when `decoyLoaded` may answer something else. */
  constructor(inner: BackupGenerationStore, decoyLoaded: () => boolean, changes: Listenable | null = null) {
    this.#inner = inner;
    this.#decoyLoaded = decoyLoaded;
    this.#changes = changes;
  }

  get provider(): CloudProvider {
    return this.#inner.provider;
  }

  get supportsHeadHint(): boolean {
    return this.#inner.supportsHeadHint;
  }

  authorize() {
    return this.#guard((inner) => inner.authorize());
  }

  accountStatus() {
    return this.#guard((inner) => inner.accountStatus());
  }

  putImmutable(...[kind, stableId, bytes, properties]: Parameters<BackupGenerationStore['putImmutable']>) {
    return this.#guard(async (inner) => {
      // Whoever hears that the call failed overwrites a key's bytes, and these may still be on their way.
      const sent = bytes.slice();
      try {
        return await inner.putImmutable(kind, stableId, sent, properties);
      } finally {
        sent.fill(0);
      }
    });
  }

  listAll(kind: RemoteObjectKind) {
    return this.#guard((inner) => inner.listAll(kind));
  }

  fetchByStableId(kind: RemoteObjectKind, stableId: string) {
    return this.#guard((inner) => inner.fetchByStableId(kind, stableId));
  }

  deleteByStableId(kind: RemoteObjectKind, stableId: string) {
    return this.#guard((inner) => inner.deleteByStableId(kind, stableId));
  }

  readHeadHint() {
    return this.#guard((inner) => inner.readHeadHint());
  }

  writeHeadHint(value: Uint8Array, expectedTag: string | null) {
    return this.#guard((inner) => inner.writeHeadHint(value, expectedTag));
  }

  async #guard<T>(call: (inner: BackupGenerationStore) => Promise<T>): Promise<T> {
    if (this.#decoyLoaded()) {
      throw outOfReach();
    }
    return new Promise((resolve, reject) => {
      const unfollow = this.#changes?.addListener(() => {
        if (this.#decoyLoaded()) {
          reject(outOfReach());
        }
      });
      call(this.#inner).then(resolve, reject).finally(unfollow);
    });
  }
}

function outOfReach(): CloudStoreException {
  return new CloudStoreException('offline', 'the provider could not be reached');
}
