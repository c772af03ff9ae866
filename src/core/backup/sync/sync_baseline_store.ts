import type { FileSystem } from '#/platform/files/file_system';
import { FormatException } from '#/toolkit/format_exception';
import { Turns } from '#/toolkit/turns';
import { LocalStateFile } from '../folder/local_state_file';
import { SyncBaseline } from './sync_baseline';

/** Keeps the baseline of this device. Without one nothing counts as deleted here. */
export class SyncBaselineStore {
  readonly #file: LocalStateFile;
  readonly #turns = new Turns();
  #baseline: SyncBaseline | null = null;

  /** `folder` is the backup's. */
  constructor(files: FileSystem, folder: string) {
    this.#file = new LocalStateFile(files, `${folder}/state/sync_baseline.json`, 'tw-backup-sync-baseline');
  }

  read(): Promise<SyncBaseline> {
    return this.#turns.take(() => this.#load());
  }

  write(baseline: SyncBaseline): Promise<void> {
    return this.#turns.take(() => this.#write(baseline));
  }

  /** Of stores that began anew after a loss: an empty one must not look as if the user had deleted all. */
  forgetSections(names: ReadonlySet<string>): Promise<void> {
    return this.#turns.take(async () => {
      const baseline = await this.#load();
      if ([...names].some((name) => baseline.sections.has(name))) {
        await this.#write(baseline.without(names));
      }
    });
  }

  clear(): Promise<void> {
    return this.#turns.take(async () => {
      await this.#file.delete();
      this.#baseline = SyncBaseline.empty;
    });
  }

  async #load(): Promise<SyncBaseline> {
    this.#baseline ??= baselineIn((await this.#file.read()).baseline);
    return this.#baseline;
  }

  async #write(baseline: SyncBaseline): Promise<void> {
    await this.#file.write({ baseline: baseline.toJson() });
    this.#baseline = baseline;
  }
}

function baselineIn(json: unknown): SyncBaseline {
  try {
    return SyncBaseline.fromJson(json);
  } catch (error) {
    if (error instanceof FormatException) {
      return SyncBaseline.empty;
    }
    throw error;
  }
}
