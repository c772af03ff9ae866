import type { FileInfo, FolderEntry } from './file_system';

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
}
