import type { FileSystem } from '#/platform/files/file_system';
import { FormatException } from '#/toolkit/format_exception';
import { Turns } from '#/toolkit/turns';
import { isJsonObject, type JsonObject } from '../../utils/json_object';
import { LocalStateFile } from '../folder/local_state_file';
import { BackupFormatException } from '../format/backup_exceptions';
import { isSound } from './generation_verdict';
import { IndexedGeneration } from './indexed_generation';
import { writerBuild } from './writer_build';

interface Content {
  readonly entries: ReadonlyMap<string, IndexedGeneration>;
  /** How often in a row a download did not match its digest, by the generation's id. */
  readonly failures: ReadonlyMap<string, number>;
}

const nothing: Content = { entries: new Map(), failures: new Map() };

/**
 * What this device knows of the generations in the account, so that it reads none of them twice. Losing it costs
 * downloads, never data.
 */
export class GenerationIndex {
  readonly #file: LocalStateFile;
  readonly #turns = new Turns();
  #content: Content | null = null;

  /** `folder` is the backup's. */
  constructor(files: FileSystem, folder: string) {
    const path = `${folder}/state/generation_index.json`;
    this.#file = new LocalStateFile(files, path, 'tw-backup-generation-index');
  }

  put(entry: IndexedGeneration): Promise<void> {
    return this.putAll([entry]);
  }

  putAll(added: readonly IndexedGeneration[]): Promise<void> {
    return this.#turns.take(async () => {
      const { entries, failures } = await this.#load();
      const byId = added.map((entry) => [entry.generationId, entry] as const);
      await this.#write({ entries: new Map([...entries, ...byId]), failures });
    });
  }

  /** Gives how many have failed in a row by now. */
  noteDownloadFailure(generationId: string): Promise<number> {
    return this.#turns.take(async () => {
      const { entries, failures } = await this.#load();
      const count = (failures.get(generationId) ?? 0) + 1;
      await this.#write({ entries, failures: new Map(failures).set(generationId, count) });
      return count;
    });
  }

  clearDownloadFailures(generationId: string): Promise<void> {
    return this.#turns.take(async () => {
      const { entries, failures } = await this.#load();
      if (failures.has(generationId)) {
        const others = [...failures].filter(([id]) => id !== generationId);
        await this.#write({ entries, failures: new Map(others) });
      }
    });
  }

  /** Null unless it is known to have these bytes. */
  getIfDigest(generationId: string, digest: string | null): Promise<IndexedGeneration | null> {
    return this.#turns.take(async () => {
      const entry = (await this.#load()).entries.get(generationId);
      return entry && entry.digest === digest ? entry : null;
    });
  }

  /**
   * Forgets what the account lists no more, or with other bytes. `listed` gives the digest of each id, null where the
   * account doesn't say. Gives how many entries have gone.
   */
  retainOnly(listed: ReadonlyMap<string, string | null>): Promise<number> {
    return this.#turns.take(async () => {
      const { entries, failures } = await this.#load();
      const kept = [...entries].filter(([id, { digest }]) => {
        const listedDigest = listed.get(id);
        return listedDigest === null || listedDigest === digest;
      });
      const keptFailures = [...failures].filter(([id]) => listed.has(id));
      if (kept.length < entries.size || keptFailures.length < failures.size) {
        await this.#write({ entries: new Map(kept), failures: new Map(keptFailures) });
      }
      return entries.size - kept.length;
    });
  }

  clear(): Promise<void> {
    return this.#turns.take(async () => {
      await this.#file.delete();
      this.#content = nothing;
    });
  }

  async #load(): Promise<Content> {
    this.#content ??= contentOf(await this.#file.read());
    return this.#content;
  }

  async #write(content: Content): Promise<void> {
    const { entries, failures } = content;
    const ids = [...entries.keys()].sort();
    await this.#file.write({
      writerBuild,
      generations: ids.map((id) => entries.get(id)?.toJson()),
      downloadFailures: failures.size > 0 ? Object.fromEntries(failures) : undefined,
    });
    this.#content = content;
  }
}

function contentOf({ downloadFailures, generations, writerBuild: judgedBy }: JsonObject): Content {
  if (!Array.isArray(generations)) {
    return nothing;
  }
  const entries = generations
    .flatMap((json) => entryIn(json) ?? [])
    // An update of the app may read what the version before it could not.
    .filter(({ verdict }) => judgedBy === writerBuild || isSound(verdict));
  const failures = isJsonObject(downloadFailures) ? Object.entries(downloadFailures) : [];
  return {
    entries: new Map(entries.map((entry) => [entry.generationId, entry])),
    failures: new Map(
      failures.filter((failure): failure is [string, number] => Number.isInteger(failure[1])),
    ),
  };
}

function entryIn(json: unknown): IndexedGeneration | null {
  try {
    return IndexedGeneration.fromJson(json);
  } catch (error) {
    const isDamaged =
      error instanceof FormatException ||
      error instanceof BackupFormatException ||
      error instanceof RangeError;
    if (isDamaged) {
      return null;
    }
    throw error;
  }
}
