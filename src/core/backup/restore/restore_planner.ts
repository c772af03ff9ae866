import { BackupPayload } from '../format/backup_payload';
import type { BackupKeysetStore } from '../seeds/backup_keyset_store';
import type { DownloadProgress } from '../sync/download_generations';
import type { GenerationIndex } from '../sync/generation_index';
import { RemoteCatalog } from '../sync/remote_catalog';
import { TipResolver } from '../sync/tip_resolver';
import type { BackupGenerationStore } from '../transport/backup_generation_store';
import { RestorePlan, seedsIn } from './restore_plan';

interface RestorePlannerParts {
  readonly store: BackupGenerationStore;
  readonly keysets: BackupKeysetStore;
  readonly index: GenerationIndex;
}

/** Reads the account and says what a restore would bring. The account and the wallets of this device stay as they are. */
export class RestorePlanner {
  readonly #catalog: RemoteCatalog;
  readonly #tips: TipResolver;

  constructor({ index, keysets, store }: RestorePlannerParts) {
    this.#catalog = new RemoteCatalog({ store, keysets, index, doomed: null });
    this.#tips = new TipResolver({ store, index, writerBuild: Number.POSITIVE_INFINITY });
  }

  /** Throws when the account can't be read, or its newest backup not yet. */
  async plan(onProgress?: DownloadProgress): Promise<RestorePlan> {
    const snapshot = await this.#catalog.snapshot({ onProgress });
    const { branches, needsNewerApp, unreadable } = await this.#tips.resolve(snapshot);
    const payload = await BackupPayload.mergeOrEmpty(branches);
    return new RestorePlan({
      payload,
      ...seedsIn(payload),
      branches,
      unreadable,
      generationCount: snapshot.generationRefs.size,
      needsNewerApp,
    });
  }
}
