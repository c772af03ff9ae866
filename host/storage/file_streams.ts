import { type FileHandle, open, rm } from 'node:fs/promises';
import { moveFile } from './atomic_file';

const pieceSize = 512 * 1024;

/** Answers the next piece of the file; null at its end. */
export async function readPiece(file: FileHandle): Promise<Uint8Array | null> {
  const { bytesRead, buffer } = await file.read(Buffer.allocUnsafe(pieceSize), 0, pieceSize, null);
  return bytesRead > 0 ? buffer.subarray(0, bytesRead) : null;
}

/** A file that grows in a place of its own until it is complete and takes the place of the old one. */
export class FileWriter {
  readonly #file: FileHandle;
  readonly #temporaryPath: string;

  private constructor(file: FileHandle, temporaryPath: string) {
    this.#file = file;
    this.#temporaryPath = temporaryPath;
  }

  static async open(temporaryPath: string): Promise<FileWriter> {
    return new FileWriter(await open(temporaryPath, 'w', 0o600), temporaryPath);
  }

  write(bytes: Uint8Array): Promise<void> {
    return this.#file.writeFile(bytes);
  }

  async finish(path: string): Promise<void> {
    await this.#file.sync();
    await this.#file.close();
    await moveFile(this.#temporaryPath, path);
  }

  /** Drops what was written, after a failed end too. */
  async abort(): Promise<void> {
    await this.#file.close();
    await rm(this.#temporaryPath, { force: true });
  }
}
