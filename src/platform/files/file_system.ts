export type FileKind = 'file' | 'folder' | 'other';

export interface FolderEntry {
  readonly name: string;
  readonly kind: FileKind;
}

export interface FileInfo {
  readonly kind: FileKind;
  readonly size: number;
  readonly modifiedAt: number;
}

/**
 * The app's own files. A path is absolute, separated by "/", and begins with one of the `folders`; the
 * real place on the disk is the device's business, so a stored path stays right when the data moves.
 * Anything that points elsewhere is refused with a `FileSystemError` of code "OutsideAppFolders".
 * Changes are durable when their promise resolves, and take effect in the order in which they were asked for.
 */
export interface FileSystem {
  readonly folders: AppFolders;
  /** False only for "not found"; any other trouble is an error. */
  exists(path: string): Promise<boolean>;
  info(path: string): Promise<FileInfo | null>;
  readText(path: string): Promise<string>;
  readBytes(path: string): Promise<Uint8Array>;
  /** The old file is replaced in one step; a crash leaves no half-written file and nothing beside it. */
  writeText(path: string, text: string): Promise<void>;
  writeBytes(path: string, bytes: Uint8Array): Promise<void>;
  /** Replaces a file at `to`. */
  rename(from: string, to: string): Promise<void>;
  /** Deleting what is not there is no error. */
  delete(path: string): Promise<void>;
  deleteTree(path: string): Promise<void>;
  /** Makes missing parents too. */
  makeFolder(path: string): Promise<void>;
  list(folder: string): Promise<FolderEntry[]>;
  /** Reads piece by piece, each when it is asked for. */
  openRead(path: string): AsyncIterable<Uint8Array>;
  openWrite(path: string): Promise<FileSink>;
}

export interface AppFolders {
  readonly applicationSupport: string;
  readonly databases: string;
  readonly documents: string;
  readonly temporary: string;
}

/** A file written piece by piece. Nothing replaces the old file until `close` succeeds. */
export interface FileSink {
  /** Wait for each piece before the next, so that a fast source doesn't fill the memory. */
  write(bytes: Uint8Array): Promise<void>;
  /** Fails, and drops what was written, when any piece failed. */
  close(): Promise<void>;
  /** Drops what was written. Does nothing after `close`. */
  abort(): Promise<void>;
}

export class FileSystemError extends Error {
  override readonly name = 'FileSystemError';

  /** `code` is "NotFound", "OutsideAppFolders", "BadEncoding" or the system's own, such as "EACCES". */
  constructor(
    readonly code: string,
    readonly path: string,
    message: string,
  ) {
    super(message);
  }
}
