/*
 * Prepares the data folder and holds it for one host until release. Opening goes from making the
 * folder and closing it to other users, through the checks of what lies in it, to the lock and
 * then the hold; a failure at any step gives back the lock and comes out through describeTrouble.
 * The lock decides who has the folder, while the record read by readUse serves to tell a refused
 * caller who that is.
 */
import { chmod, mkdir, readdir, stat } from 'node:fs/promises';
import { homedir, hostname } from 'node:os';
import { isAbsolute, relative } from 'node:path';
import type { HostLog } from '../services/host_service';
import { StartError } from '../start_error';
import { makeAppFolders, refuseSecretsAlone, requireAccess } from './app_folders';
import { FolderHold, type HoldOptions } from './folder_hold';
import { type FolderLock, lockFolder } from './folder_lock';
import { readUse, useFile } from './folder_use';

/** The folder of everything that the app keeps. One host at a time has it, and no other user can look inside. */
export class DataFolder {
  readonly #lock: FolderLock;

  private constructor(
    readonly path: string,
    readonly hold: FolderHold,
    lock: FolderLock,
  ) {
    this.#lock = lock;
  }

  /** Throws a `StartError` when the folder can't be used or another host has it. */
  static async open(path: string, log: HostLog, options?: HoldOptions): Promise<DataFolder> {
    let lock: FolderLock | null = null;
    try {
      // The mode counts just for folders made here; one that exists keeps its rights, which is why
      // closeToOthers follows.
      await mkdir(path, { recursive: true, mode: 0o700 });
      await closeToOthers(path, log);
      // Looks before makeAppFolders adds anything to the folder.
      refuseSecretsAlone(path);
      makeAppFolders(path);
      requireAccess(path);
      lock = await lockFolder(path);
      // Without the lock no hold is tried. Either one being null ends in the refusal below.
      const hold = lock && (await FolderHold.take(path, log, options));
      if (lock && hold) {
        return new DataFolder(path, hold, lock);
      }
      // Thrown inside the try on purpose: when the lock was had but the hold was not, the catch
      // gives the lock back.
      throw await openAlready(path);
    } catch (error) {
      lock?.();
      throw describeTrouble(path, error as NodeJS.ErrnoException);
    }
  }

  async release(): Promise<void> {
    // The hold goes first, while the lock still keeps the next host out.
    await this.hold.release();
    this.#lock();
  }
}

/** A folder that holds somebody's other things is left as it is, and refused. */
async function closeToOthers(path: string, log: HostLog): Promise<void> {
  if (process.platform === 'win32') {
    const way = relative(homedir(), path);
    // From the home C:\Users\a, the path C:\data gives "..\..\data", and D:\data on another drive
    // stays absolute. Both lie outside.
    if (way.startsWith('..') || isAbsolute(way)) {
      log.info(
        `Other users of this computer may read ${path}. Windows closes only what lies in ${homedir()}.`,
      );
    }
    return;
  }
  const { mode } = await stat(path);
  // Tests the rights of group and others: 0o700 leaves 0 and passes, 0o755 leaves 0o055 and goes
  // on.
  if ((mode & 0o077) === 0) {
    return;
  }
  const names = await readdir(path);
  // The use file marks a folder that a host had before, so that one is closed again instead of
  // refused.
  if (names.length > 0 && !names.includes(useFile)) {
    throw new StartError(
      `The folder ${path} is open to other users and holds other things. Name a folder of its own in RIVEVIR_DATA.`,
    );
  }
  await chmod(path, 0o700);
}

async function openAlready(path: string): Promise<StartError> {
  const use = await readUse(path);
  const place = use && use.computer !== hostname() ? ` on ${use.computer}` : '';
  const holder = use
    ? `process ${use.pid}${place}, started ${new Date(use.since).toLocaleString()}`
    : 'another process';
  return new StartError(
    `The wallet in ${path} is open already (${holder}). End that one first, or name another folder in RIVEVIR_DATA.`,
  );
}

/** Trouble with the disk in a sentence that says what to do. */
export function describeTrouble(path: string, error: NodeJS.ErrnoException): Error {
  const place = error.path ?? path;
  switch (error.code) {
    // Errors without a code did not come from the system, and their own message is kept.
    case undefined:
      return error;
    case 'EACCES':
    case 'EPERM':
      return new StartError(
        `The wallet may not use ${place}. Allow it to, or name another folder in RIVEVIR_DATA.`,
      );
    case 'EROFS':
      return new StartError(
        `The wallet can not write to ${place}, because the disk is read-only. Make it writable, or name another folder in RIVEVIR_DATA.`,
      );
    case 'ENOSPC':
    case 'EDQUOT':
      return new StartError(
        `The disk of the data folder ${path} is full. Free some space, then start again.`,
      );
    default:
      return new StartError(`The data folder ${path} can not be used: ${error.message}`);
  }
}
