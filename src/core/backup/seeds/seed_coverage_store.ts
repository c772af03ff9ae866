/*
 * Keeps one entry for each wallet and a set of archived fingerprints, in a JSON file with a copy
 * of it in memory. Reads and edits take turns, so that an edit can load, write and replace the
 * copy as one step. The file is read at the first call that needs it, and the copy answers from
 * then on. Edits build new maps and sets instead of altering the old ones, so content that was
 * handed out stays as it was.
 */
import type { FileSystem } from '#/platform/files/file_system';
import { token } from '#/toolkit/locator';
import { Turns } from '#/toolkit/turns';
import type { WalletRecord } from '../../registry/wallet_record';
import { isJsonObject } from '../../utils/json_object';
import { LocalStateFile } from '../folder/local_state_file';
import { SeedCoverage } from './seed_coverage';
import { identityOf, WalletIdentityMap } from './wallet_identity_map';

interface Content {
  /** By the wallets' ids. */
  readonly wallets: ReadonlyMap<string, SeedCoverage>;
  /**
   * Filled by `pruneTo`, and emptied by a `put` with the same fingerprint. No wallet ids are kept,
   * as a wallet may come back under another one.
   */
  readonly archived: ReadonlySet<string>;
}

/**
 * Remembers how far the phrase of each wallet has come, and the fingerprints of those that have left this device: their
 * phrases stay in the backup as archived ones.
 */
export class SeedCoverageStore {
  readonly #file: LocalStateFile;
  /**
   * Without turns, two edits at once would start from the same content, and the later write would
   * lose what the earlier one added.
   */
  readonly #turns = new Turns();
  /**
   * Null means not loaded yet. A store without wallets has content too, with an empty map and set.
   */
  #content: Content | null = null;

  /** `folder` is the backup's, or that of the decoys in it. */
  constructor(files: FileSystem, folder: string) {
    this.#file = new LocalStateFile(files, `${folder}/state/seed_coverage.json`, 'tw-backup-seed-coverage');
  }

  /**
   * Replaces the wallet's whole entry, and takes its fingerprint out of the archive, as a wallet
   * here has that phrase again. A null fingerprint takes nothing out.
   */
  put(coverage: SeedCoverage): Promise<void> {
    return this.#change(({ archived, wallets }) => ({
      wallets: new Map(wallets).set(coverage.key, coverage),
      archived: new Set([...archived].filter((fingerprint) => fingerprint !== coverage.fingerprint)),
    }));
  }

  async forWallet(walletId: string): Promise<SeedCoverage | null> {
    return (await this.#read()).wallets.get(walletId) ?? null;
  }

  async all(): Promise<readonly SeedCoverage[]> {
    return [...(await this.#read()).wallets.values()];
  }

  async archivedFingerprints(): Promise<ReadonlySet<string>> {
    return (await this.#read()).archived;
  }

  /**
   * Leaves the archive as it is, and writes nothing for an unknown id.
   */
  remove(walletId: string): Promise<void> {
    return this.#change(({ archived, wallets }) =>
      wallets.has(walletId) ? { wallets: without(wallets, [walletId]), archived } : null,
    );
  }

  /** Gives how many wallets have changed. Those that are held back stay as they are. */
  async markPublished(
    fingerprints: Iterable<string>,
    publishedGenerationId: string,
    updatedAtMs: number,
  ): Promise<number> {
    const wanted = new Set(fingerprints);
    let changed = 0;
    await this.#change(({ archived, wallets }) => {
      const next = new Map(wallets);
      for (const [id, coverage] of wallets) {
        const { fingerprint, state } = coverage;
        // States other than these two stay even when the backup holds the fingerprint. A published
        // wallet is marked again, to carry the newer generation's id, and wallets that share a
        // fingerprint all change.
        if (fingerprint && wanted.has(fingerprint) && (state === 'captured' || state === 'published')) {
          next.set(id, coverage.copyWith({ state: 'published', updatedAtMs, publishedGenerationId }));
          changed += 1;
        }
      }
      return changed > 0 ? { wallets: next, archived } : null;
    });
    // Counted inside the turn, so it is right only after the await. If the write fails, the caller
    // gets the error and no count.
    return changed;
  }

  /** Forgets wallets that are no longer there, but not their fingerprints. */
  pruneTo(present: readonly WalletRecord[]): Promise<void> {
    // With an empty `present`, all wallets leave and their fingerprints go to the archive.
    const ids = new Set(present.map(({ id }) => id));
    return this.#change(({ archived, wallets }) => {
      const gone = [...wallets.values()].filter(({ key }) => !ids.has(key));
      // `flatMap` drops the empty arrays: of `fp1:b` and null only `fp1:b` remains.
      const fingerprints = gone.flatMap(({ fingerprint }) => fingerprint ?? []);
      return gone.length === 0
        ? null
        : {
            wallets: without(
              wallets,
              gone.map(({ key }) => key),
            ),
            archived: new Set([...archived, ...fingerprints]),
          };
    });
  }

  /** The device has left the backup. The wallets keep their fingerprints. */
  forgetEnrolment(updatedAtMs: number): Promise<void> {
    // The fingerprint isn't named and so is kept, while the reason is reset by the copy. Skipped
    // wallets become `notCaptured` too, which lets `identityMap` include them again.
    const forgotten = { state: 'notCaptured', updatedAtMs, publishedGenerationId: null } as const;
    return this.#change(({ archived, wallets }) => ({
      wallets: new Map([...wallets].map(([id, coverage]) => [id, coverage.copyWith(forgotten)])),
      archived,
    }));
  }

  clear(): Promise<void> {
    return this.#turns.take(async () => {
      await this.#file.delete();
      // Comes after the deletion: if that fails, the copy still matches the file.
      this.#content = { wallets: new Map(), archived: new Set() };
    });
  }

  /** Of the wallets whose phrase was read and is not held back on purpose. */
  async identityMap(present: readonly WalletRecord[]): Promise<WalletIdentityMap> {
    const { wallets } = await this.#read();
    return new WalletIdentityMap(
      present.flatMap((wallet) => {
        // A wallet without an entry yields undefined, which the default turns into null, so one
        // test covers it and the phrase that was never read.
        const { fingerprint = null, state } = wallets.get(wallet.id) ?? {};
        return fingerprint === null || state === 'skipped' ? [] : [identityOf(wallet, fingerprint)];
      }),
    );
  }

  /**
   * Waits for its turn, so it never sees an edit halfway. `#change` calls `#load` itself, as it
   * has a turn already.
   */
  #read(): Promise<Content> {
    return this.#turns.take(() => this.#load());
  }

  /** `edit` gives null when there is nothing to write. */
  #change(edit: (content: Content) => Content | null): Promise<void> {
    return this.#turns.take(async () => {
      const next = edit(await this.#load());
      if (next) {
        // Sorted, so that the same set gives the same text whatever order it grew in.
        await this.#file.write({
          wallets: Object.fromEntries([...next.wallets].map(([id, coverage]) => [id, coverage.toJson()])),
          archivedFingerprints: [...next.archived].sort(),
        });
        // Only after the write: when that throws, memory keeps saying what the file says.
        this.#content = next;
      }
    });
  }

  async #load(): Promise<Content> {
    // A failed read leaves the field null, so the next call tries again.
    this.#content ??= contentOf(await this.#file.read());
    return this.#content;
  }
}

export const seedCoverageStoreToken = token<SeedCoverageStore>('SeedCoverageStore');

/**
 * Without an object of wallets the archive isn't looked at either, and the store starts empty.
 */
function contentOf({ archivedFingerprints, wallets }: Readonly<Record<string, unknown>>): Content {
  if (!isJsonObject(wallets)) {
    return { wallets: new Map(), archived: new Set() };
  }
  // Entries that can't be read are dropped here, and the next write leaves them out of the file as
  // well.
  const readable = Object.entries(wallets).flatMap(([id, json]) => SeedCoverage.fromJson(id, json) ?? []);
  const archived: readonly unknown[] = Array.isArray(archivedFingerprints) ? archivedFingerprints : [];
  return {
    wallets: new Map(readable.map((coverage) => [coverage.key, coverage])),
    archived: new Set(archived.filter((fingerprint) => typeof fingerprint === 'string')),
  };
}

function without<T>(wallets: ReadonlyMap<string, T>, ids: readonly string[]): ReadonlyMap<string, T> {
  return new Map([...wallets].filter(([id]) => !ids.includes(id)));
}
