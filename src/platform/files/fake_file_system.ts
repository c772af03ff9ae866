import { appFolders, notFound, refuseRoot, splitAppPath } from './app_path';
import type { FileInfo, FileSink, FileSystem, FolderEntry } from './file_system';
import { FileSystemError } from './file_system';
import { decodeText } from './utf8_text';

interface StoredFile {
  readonly bytes: Uint8Array;
  readonly modifiedAt: number;
}

const pieceSize = 64 * 1024;

/** Files in memory for tests, with the manners of the real ones. */
export class FakeFileSystem implements FileSystem {
  readonly folders = appFolders;
  /**
   * Answers the error that an operation on this path meets, or null to let it pass. A piece of a streamed
   * file counts as "writeBytes".
   */
  fail: (operation: Exclude<keyof FileSystem, 'folders'>, path: string) => Error | null = () => null;
  /** Path to file; a folder is null. */
  readonly #nodes = new Map<string, StoredFile | null>(Object.values(appFolders).map((root) => [root, null]));
  readonly #now: () => number;

  constructor(now: () => number = Date.now) {
    this.#now = now;
  }

  async exists(path: string): Promise<boolean> {
    this.#check('exists', path);
    return this.#nodes.has(path);
  }

  async info(path: string): Promise<FileInfo | null> {
    this.#check('info', path);
    const file = this.#nodes.get(path);
    if (file) {
      return { kind: 'file', size: file.bytes.length, modifiedAt: file.modifiedAt };
    }
    return file === null ? { kind: 'folder', size: 0, modifiedAt: 0 } : null;
  }

  async readText(path: string): Promise<string> {
    this.#check('readText', path);
    return decodeText(path, this.#read(path));
  }

  async readBytes(path: string): Promise<Uint8Array> {
    this.#check('readBytes', path);
    return this.#read(path).slice();
  }

  async writeText(path: string, text: string): Promise<void> {
    this.#check('writeText', path);
    this.#write(path, new TextEncoder().encode(text));
  }

  async writeBytes(path: string, bytes: Uint8Array): Promise<void> {
    this.#check('writeBytes', path);
    this.#write(path, bytes.slice());
  }

  async rename(from: string, to: string): Promise<void> {
    this.#check('rename', from);
    splitAppPath(to);
    refuseRoot(from);
    refuseRoot(to);
    const moved = this.#nodes.get(from);
    if (moved === undefined) {
      throw notFound(from);
    }
    if (moved) {
      this.#requirePlaceForFile(to);
    } else {
      this.#requireFolder(parentOf(to));
      if (this.#nodes.has(to)) {
        throw systemError(this.#nodes.get(to) ? 'ENOTDIR' : 'ENOTEMPTY', to);
      }
    }
    for (const [path, node] of this.#tree(from)) {
      this.#nodes.delete(path);
      this.#nodes.set(to + path.slice(from.length), node);
    }
  }

  async delete(path: string): Promise<void> {
    this.#check('delete', path);
    if (this.#nodes.get(path) === null) {
      throw systemError('EISDIR', path);
    }
    this.#nodes.delete(path);
  }

  async deleteTree(path: string): Promise<void> {
    this.#check('deleteTree', path);
    refuseRoot(path);
    for (const [inner] of this.#tree(path)) {
      this.#nodes.delete(inner);
    }
  }

  async makeFolder(path: string): Promise<void> {
    this.#check('makeFolder', path);
    const parts = splitAppPath(path);
    for (let length = 1; length <= parts.length; length++) {
      const folder = `/${parts.slice(0, length).join('/')}`;
      if (this.#nodes.get(folder)) {
        throw systemError(folder === path ? 'EEXIST' : 'ENOTDIR', path);
      }
      this.#nodes.set(folder, null);
    }
  }

  async list(folder: string): Promise<FolderEntry[]> {
    this.#check('list', folder);
    this.#requireFolder(folder);
    return [...this.#nodes]
      .filter(([path]) => parentOf(path) === folder)
      .map(([path, file]) => ({ name: path.slice(folder.length + 1), kind: file ? 'file' : 'folder' }));
  }

  async *openRead(path: string): AsyncGenerator<Uint8Array> {
    this.#check('openRead', path);
    const bytes = this.#read(path);
    for (let start = 0; start < bytes.length; start += pieceSize) {
      yield bytes.slice(start, start + pieceSize);
    }
  }

  async openWrite(path: string): Promise<FileSink> {
    this.#check('openWrite', path);
    const pieces: Uint8Array[] = [];
    let failure: Error | null = null;
    return {
      write: async (bytes) => {
        failure ??= this.fail('writeBytes', path);
        if (failure) {
          throw failure;
        }
        pieces.push(bytes.slice());
      },
      close: async () => {
        if (failure) {
          throw failure;
        }
        this.#write(path, new Uint8Array(await new Blob(pieces as BlobPart[]).arrayBuffer()));
      },
      abort: async () => {},
    };
  }

  #check(operation: Parameters<FakeFileSystem['fail']>[0], path: string): void {
    splitAppPath(path);
    const error = this.fail(operation, path);
    if (error) {
      throw error;
    }
  }

  #read(path: string): Uint8Array {
    const file = this.#nodes.get(path);
    if (!file) {
      throw file === null ? systemError('EISDIR', path) : notFound(path);
    }
    return file.bytes;
  }

  #write(path: string, bytes: Uint8Array): void {
    this.#requirePlaceForFile(path);
    this.#nodes.set(path, { bytes, modifiedAt: this.#now() });
  }

  #requirePlaceForFile(path: string): void {
    this.#requireFolder(parentOf(path));
    if (this.#nodes.get(path) === null) {
      throw systemError('EISDIR', path);
    }
  }

  #requireFolder(path: string): void {
    const node = this.#nodes.get(path);
    if (node !== null) {
      throw node ? systemError('ENOTDIR', path) : notFound(path);
    }
  }

  #tree(path: string): Array<[string, StoredFile | null]> {
    return [...this.#nodes].filter(([inner]) => inner === path || inner.startsWith(`${path}/`));
  }
}

function parentOf(path: string): string {
  return path.slice(0, path.lastIndexOf('/'));
}

function systemError(code: string, path: string): FileSystemError {
  return new FileSystemError(code, path, `${code} at "${path}"`);
}
