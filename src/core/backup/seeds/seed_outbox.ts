import type { FileSystem } from '#/platform/files/file_system';
import { FormatException } from '#/toolkit/format_exception';
import { token } from '#/toolkit/locator';
import type { SecureRandom } from '../../crypto/secure_random';
import type { AccountKeyset } from '../format/account_keyset';
import { BackupCrypto } from '../format/backup_crypto';
import { BackupCryptoException, SeedRecordException } from '../format/backup_exceptions';
import { decodeSeedEntry, type SeedEntry } from '../format/seeds/decode_seed_entry';
import type { SeedRecord } from '../format/seeds/seed_record';
import { utf8Bytes } from '../format/utf8_bytes';
import { type OutboxEntry, openOutboxEntry, parseOutboxEntry, sealOutboxEntry } from './outbox_entry';
import { KeysetMismatchOutboxException, MalformedOutboxEntryException } from './outbox_exceptions';

const suffix = '.sealed';

interface SeedOutboxParts {
  readonly files: FileSystem;
  /** The backup's, or that of the decoys in it. */
  readonly folder: string;
  readonly random: SecureRandom;
  /** See `prepareCloudBackupDirectory`. */
  readonly prepare: () => Promise<unknown>;
}

export interface OutboxEntryInfo {
  readonly entryId: string;
  readonly keysetId: string;
}

interface OpenOutbox {
  readonly entries: readonly SeedEntry[];
  /** The ids of those that are damaged, or whose keyset wasn't given. */
  readonly unopenable: readonly string[];
}

/**
 * Phrases on their way into the backup, each sealed in a file of its own. The folder is all that it knows, and it has no
 * lock: whoever uses it does one thing after the other.
 */
export class SeedOutbox {
  readonly #parts: SeedOutboxParts;
  readonly #folder: string;

  constructor(parts: SeedOutboxParts) {
    this.#parts = parts;
    this.#folder = `${parts.folder}/outbox`;
  }

  /** The same for each capture of a wallet, so that a new one takes the place of the old one. */
  static entryIdFor(fingerprint: string): string {
    return BackupCrypto.sha256Hex(utf8Bytes(fingerprint));
  }

  async put(record: SeedRecord, keyset: AccountKeyset, capturedAtMs: number): Promise<OutboxEntryInfo> {
    const { files, prepare, random } = this.#parts;
    await prepare();
    await files.makeFolder(this.#folder);
    const entryId = SeedOutbox.entryIdFor(record.fingerprint);
    const sealed = await sealOutboxEntry(record.toJson(), { keyset, entryId, capturedAtMs, random });
    await files.writeBytes(this.#pathOf(entryId), sealed);
    return { entryId, keysetId: keyset.keysetId };
  }

  /** Null when there is none. Throws for a damaged one, and for one of another keyset. */
  async open(entryId: string, keyset: AccountKeyset): Promise<SeedEntry | null> {
    const entry = await this.#read(entryId);
    if (entry && entry.header.keysetId !== keyset.keysetId) {
      throw new KeysetMismatchOutboxException(entryId, entry.header.keysetId, keyset.keysetId);
    }
    return entry && this.#unseal(entry, keyset);
  }

  async openAllWith(keysets: readonly AccountKeyset[]): Promise<OpenOutbox> {
    const byId = new Map(keysets.map((keyset) => [keyset.keysetId, keyset]));
    const entries: SeedEntry[] = [];
    const unopenable: string[] = [];
    for (const entryId of await this.#entryIds()) {
      const opened = await orNullIfDamaged(async () => {
        const entry = await this.#read(entryId);
        const keyset = byId.get(entry?.header.keysetId ?? '');
        return entry && keyset ? this.#unseal(entry, keyset) : null;
      });
      if (opened) {
        entries.push(opened);
      } else {
        unopenable.push(entryId);
      }
    }
    return { entries, unopenable };
  }

  /** Damaged ones are left out. */
  async list(): Promise<readonly OutboxEntryInfo[]> {
    const infos: OutboxEntryInfo[] = [];
    for (const entryId of await this.#entryIds()) {
      const entry = await orNullIfDamaged(() => this.#read(entryId));
      if (entry) {
        infos.push({ entryId, keysetId: entry.header.keysetId });
      }
    }
    return infos;
  }

  remove(entryId: string): Promise<void> {
    return this.#parts.files.delete(this.#pathOf(entryId));
  }

  clear(): Promise<void> {
    return this.#parts.files.deleteTree(this.#folder);
  }

  async #read(entryId: string): Promise<OutboxEntry | null> {
    const { files } = this.#parts;
    const path = this.#pathOf(entryId);
    if (!(await files.exists(path))) {
      return null;
    }
    const bytes = await files.readBytes(path);
    return this.#orMalformed(entryId, async () => parseOutboxEntry(bytes, entryId));
  }

  #unseal(entry: OutboxEntry, keyset: AccountKeyset): Promise<SeedEntry> {
    return this.#orMalformed(entry.header.entryId, async () =>
      decodeSeedEntry(await openOutboxEntry(entry, keyset)),
    );
  }

  async #orMalformed<T>(entryId: string, decode: () => Promise<T>): Promise<T> {
    try {
      return await decode();
    } catch (error) {
      if (error instanceof FormatException || error instanceof SeedRecordException) {
        throw new MalformedOutboxEntryException(this.#pathOf(entryId), error.message);
      }
      throw error;
    }
  }

  async #entryIds(): Promise<readonly string[]> {
    const { files } = this.#parts;
    const entries = (await files.exists(this.#folder)) ? await files.list(this.#folder) : [];
    return entries
      .filter(({ kind, name }) => kind === 'file' && name.endsWith(suffix))
      .map(({ name }) => name.slice(0, -suffix.length))
      .sort();
  }

  #pathOf(entryId: string): string {
    return `${this.#folder}/${entryId}${suffix}`;
  }
}

export const seedOutboxToken = token<SeedOutbox>('SeedOutbox');

/** A disk that can't be read still throws: its entries may be sound. */
async function orNullIfDamaged<T>(read: () => Promise<T | null>): Promise<T | null> {
  try {
    return await read();
  } catch (error) {
    if (error instanceof MalformedOutboxEntryException || error instanceof BackupCryptoException) {
      return null;
    }
    throw error;
  }
}
