import { blake2b } from '@noble/hashes/blake2.js';
import { bytesToHex } from '@noble/hashes/utils.js';
import type { FileSystem } from '#/platform/files/file_system';
import type { HttpClientFactory } from '#/platform/http/http_client';
import { AppLogger } from '../../utils/logger';
import { complaintOf } from './ask_engine';
import type { SaplingParamFile } from './sapling_param_files';

const longestPauseMs = 180_000;
/** However slowly it comes: to begin anew elsewhere would take longer still. */
const wholeTimeout = 24 * 3_600_000;

/** The message is for people. */
export class SaplingParamsUnavailable extends Error {
  override readonly name = 'SaplingParamsUnavailable';
}

export interface SaplingParamsSource {
  readonly files: FileSystem;
  readonly http: HttpClientFactory;
  readonly paramFiles: readonly SaplingParamFile[];
}

/** Gets the files into a folder, piece by piece. There is no file that wasn't checked. */
export class SaplingParamsFetcher {
  readonly #source: SaplingParamsSource;
  readonly #folder: string;

  constructor(source: SaplingParamsSource, folder: string) {
    this.#source = source;
    this.#folder = folder;
  }

  async fetch(): Promise<void> {
    await this.#source.files.makeFolder(this.#folder);
    for (const file of this.#source.paramFiles) {
      if (!(await this.#isThere(file))) {
        await this.#fetchFile(file);
      }
    }
  }

  async #isThere(file: SaplingParamFile): Promise<boolean> {
    const { files } = this.#source;
    const path = this.#pathOf(file);
    if ((await files.info(path))?.size !== file.size) {
      return false;
    }
    const digest = blake2b.create();
    for await (const piece of files.openRead(path)) {
      digest.update(piece);
    }
    return bytesToHex(digest.digest()) === file.digest;
  }

  async #fetchFile(file: SaplingParamFile): Promise<void> {
    const complaints: string[] = [];
    for (const mirror of file.mirrors) {
      const { host } = new URL(mirror);
      try {
        await this.#fetchFrom(mirror, file);
        AppLogger.i(`Zcash: fetched ${file.name} from ${host}`);
        return;
      } catch (error) {
        AppLogger.w(`Zcash: ${file.name} from ${mirror} failed: ${error}`);
        complaints.push(`${host}: ${complaintOf(error)}`);
      }
    }
    throw new SaplingParamsUnavailable(
      `Could not fetch ${file.name} from any mirror — ${complaints.join('; ')}`,
    );
  }

  async #fetchFrom(url: string, file: SaplingParamFile): Promise<void> {
    const client = this.#source.http({
      connectTimeout: longestPauseMs,
      receiveTimeout: longestPauseMs,
      wholeTimeout,
      largestAnswer: 2 * file.size, // What is written is counted below.
    });
    try {
      const { body, status } = await client.sendForStream({ url, acceptStatus: () => true });
      if (status !== 200) {
        throw new SaplingParamsUnavailable(`HTTP ${status}`);
      }
      await this.#write(body, file);
    } finally {
      client.close();
    }
  }

  async #write(body: AsyncIterable<Uint8Array>, file: SaplingParamFile): Promise<void> {
    // The file appears with its name only when it is closed.
    const sink = await this.#source.files.openWrite(this.#pathOf(file));
    try {
      const digest = blake2b.create();
      let size = 0;
      for await (const piece of body) {
        size += piece.length;
        if (size > file.size) {
          throw new SaplingParamsUnavailable(`body longer than ${file.size} bytes`);
        }
        digest.update(piece);
        await sink.write(piece);
      }
      if (size !== file.size) {
        throw new SaplingParamsUnavailable(`got ${size} bytes, expected ${file.size}`);
      }
      if (bytesToHex(digest.digest()) !== file.digest) {
        throw new SaplingParamsUnavailable('BLAKE2b mismatch');
      }
      await sink.close();
    } catch (error) {
      await sink.abort();
      throw error;
    }
  }

  readonly #pathOf = ({ name }: SaplingParamFile) => `${this.#folder}/${name}`;
}
