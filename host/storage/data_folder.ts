import { chmod, mkdir, readdir, readFile, stat, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { StartError } from '../start_error';
import { type FolderLock, lockFolder } from './folder_lock';

const useFile = 'host.json';

/** Which process uses the folder, or used it last, and where it listens. */
interface FolderUse {
  readonly pid: number;
  /** Milliseconds since the epoch. */
  readonly since: number;
  readonly port: number;
}

/** The folder of everything that the app keeps. One host at a time has it, and no other user can look inside. */
export class DataFolder {
  private constructor(
    readonly path: string,
    /** Where the host of the last start listened. */
    readonly lastPort: number | null,
    readonly release: FolderLock,
  ) {}

  /** Throws a `StartError` when the folder can't be used or another host has it. */
  static async open(path: string): Promise<DataFolder> {
    try {
      await mkdir(path, { recursive: true, mode: 0o700 });
      await closeToOthers(path);
    } catch (error) {
      throw error instanceof StartError
        ? error
        : new StartError(`The data folder can not be used: ${(error as Error).message}`);
    }
    const release = await lockFolder(path);
    const lastUse = await readUse(path);
    if (!release) {
      const holder = lastUse
        ? `process ${lastUse.pid}, started ${new Date(lastUse.since).toLocaleString()}`
        : 'another process';
      throw new StartError(
        `The wallet in ${path} is open already (${holder}). End that one first, or name another folder in RIVEVIR_DATA.`,
      );
    }
    return new DataFolder(path, lastUse?.port ?? null, release);
  }

  async noteUse(port: number): Promise<void> {
    const use: FolderUse = { pid: process.pid, since: Date.now(), port };
    await writeFile(join(this.path, useFile), JSON.stringify(use), { mode: 0o600 });
  }
}

/** A folder that holds somebody's other things is left as it is, and refused. */
async function closeToOthers(path: string): Promise<void> {
  const { mode } = await stat(path);
  if (process.platform === 'win32' || (mode & 0o077) === 0) {
    return;
  }
  const names = await readdir(path);
  if (names.length > 0 && !names.includes(useFile)) {
    throw new StartError(
      `The folder ${path} is open to other users and holds other things. Name a folder of its own in RIVEVIR_DATA.`,
    );
  }
  await chmod(path, 0o700);
}

/** Null for a file that is missing, or that a killed host left half written. */
async function readUse(path: string): Promise<FolderUse | null> {
  try {
    return JSON.parse(await readFile(join(path, useFile), 'utf8')) as FolderUse;
  } catch (error) {
    if (error instanceof SyntaxError || (error as NodeJS.ErrnoException).code === 'ENOENT') {
      return null;
    }
    throw error;
  }
}
