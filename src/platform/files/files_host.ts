import type { FileInfo, FolderEntry } from './file_system';

/** The number that `openRead` and `openWrite` answer names the open file in later calls. */
export interface FilesHost {
  exists(path: string): Promise<boolean>;
  info(path: string): Promise<FileInfo | null>;
  readBytes(path: string): Promise<Uint8Array>;
  writeBytes(path: string, bytes: Uint8Array): Promise<void>;
  rename(from: string, to: string): Promise<void>;
  delete(path: string): Promise<void>;
  deleteTree(path: string): Promise<void>;
  makeFolder(path: string): Promise<void>;
  list(folder: string): Promise<FolderEntry[]>;
  openRead(path: string): Promise<number>;
  /** The next piece of the file; null at its end. */
  readPiece(file: number): Promise<Uint8Array | null>;
  closeRead(file: number): Promise<void>;
  openWrite(path: string): Promise<number>;
  writePiece(file: number, bytes: Uint8Array): Promise<void>;
  /** Puts what was written in the place of the old file. */
  finishWrite(file: number): Promise<void>;
  abortWrite(file: number): Promise<void>;
}
