import type { HostLink } from '../host_link';
import { appFolders } from './app_path';
import type { FileInfo, FileSink, FileSystem, FolderEntry } from './file_system';
import type { FilesHost } from './files_host';
import { decodeText } from './utf8_text';

/** A longer piece crosses the bridge in several. */
const largestPiece = 4 * 1024 * 1024;

export class HostFileSystem implements FileSystem {
  readonly folders = appFolders;
  readonly #host: FilesHost;

  constructor({ services }: HostLink) {
    this.#host = services.files;
  }

  exists(path: string): Promise<boolean> {
    return this.#host.exists(path);
  }

  info(path: string): Promise<FileInfo | null> {
    return this.#host.info(path);
  }

  async readText(path: string): Promise<string> {
    return decodeText(path, await this.#host.readBytes(path));
  }

  readBytes(path: string): Promise<Uint8Array> {
    return this.#host.readBytes(path);
  }

  writeText(path: string, text: string): Promise<void> {
    return this.writeBytes(path, new TextEncoder().encode(text));
  }

  writeBytes(path: string, bytes: Uint8Array): Promise<void> {
    return this.#host.writeBytes(path, bytes);
  }

  rename(from: string, to: string): Promise<void> {
    return this.#host.rename(from, to);
  }

  delete(path: string): Promise<void> {
    return this.#host.delete(path);
  }

  deleteTree(path: string): Promise<void> {
    return this.#host.deleteTree(path);
  }

  makeFolder(path: string): Promise<void> {
    return this.#host.makeFolder(path);
  }

  list(folder: string): Promise<FolderEntry[]> {
    return this.#host.list(folder);
  }

  async *openRead(path: string): AsyncGenerator<Uint8Array> {
    const file = await this.#host.openRead(path);
    try {
      for (let piece = await this.#host.readPiece(file); piece; piece = await this.#host.readPiece(file)) {
        yield piece;
      }
    } finally {
      await this.#host.closeRead(file);
    }
  }

  async openWrite(path: string): Promise<FileSink> {
    return new HostFileSink(this.#host, await this.#host.openWrite(path));
  }
}

class HostFileSink implements FileSink {
  readonly #host: FilesHost;
  readonly #file: number;
  /** Once a piece has failed, every later one and the end fail with it. */
  #written: Promise<void> = Promise.resolve();
  #open = true;

  constructor(host: FilesHost, file: number) {
    this.#host = host;
    this.#file = file;
  }

  write(bytes: Uint8Array): Promise<void> {
    this.#written = this.#written.then(async () => {
      for (let start = 0; start < bytes.length; start += largestPiece) {
        await this.#host.writePiece(this.#file, bytes.subarray(start, start + largestPiece));
      }
    });
    return this.#written;
  }

  async close(): Promise<void> {
    try {
      await this.#written;
    } catch (error) {
      await this.abort();
      throw error;
    }
    this.#open = false;
    await this.#host.finishWrite(this.#file);
  }

  async abort(): Promise<void> {
    if (this.#open) {
      this.#open = false;
      await this.#host.abortWrite(this.#file);
    }
  }
}
