import { closeSync, fsyncSync, openSync } from 'node:fs';
import { open, rename, rm } from 'node:fs/promises';
import { dirname } from 'node:path';
import { patiently } from './patiently';

/**
 * Replaces a file in one step: after a crash at any moment it holds the old bytes or the new ones, whole.
 * The new ones are durable when the promise resolves.
 */
export async function replaceFile(path: string, bytes: Uint8Array, temporaryPath: string): Promise<void> {
  try {
    await writeDurably(temporaryPath, bytes);
    await moveFile(temporaryPath, path);
  } catch (error) {
    // The first failure is the one to report.
    await rm(temporaryPath, { force: true }).catch(() => {});
    throw error;
  }
}

/** The bytes are durable when the promise resolves; the name may not be. */
export async function writeDurably(path: string, bytes: Uint8Array): Promise<void> {
  const file = await open(path, 'w', 0o600);
  try {
    await file.writeFile(bytes);
    await file.sync();
  } finally {
    await file.close();
  }
}

/** Renames over whatever file is at `to`; the new name is durable when the promise resolves. */
export async function moveFile(from: string, to: string): Promise<void> {
  await patiently(() => rename(from, to));
  await syncFolder(dirname(to));
}

/**
 * Makes the names in a folder durable, where it can be asked for that: Windows can't open folders and writes their changes
 * by itself, and some drives of a network refuse.
 */
export async function syncFolder(path: string): Promise<void> {
  if (process.platform === 'win32') {
    return;
  }
  const folder = await open(path, 'r');
  try {
    await folder.sync();
  } catch (error) {
    throwUnlessRefused(error);
  } finally {
    await folder.close();
  }
}

/** The same for a thread that may stand still meanwhile. */
export function flushFolder(path: string): void {
  if (process.platform === 'win32') {
    return;
  }
  const folder = openSync(path, 'r');
  try {
    fsyncSync(folder);
  } catch (error) {
    throwUnlessRefused(error);
  } finally {
    closeSync(folder);
  }
}

function throwUnlessRefused(error: unknown): void {
  if (!['EINVAL', 'ENOTSUP'].includes((error as NodeJS.ErrnoException).code ?? '')) {
    throw error;
  }
}
