import { constants } from 'node:fs';
import { open } from 'node:fs/promises';
import { join } from 'node:path';
import { patiently } from './patiently';

/** Which host uses the data folder, or used it last. */
export interface FolderUse {
  /** A new one for each start. */
  readonly id: string;
  /** The network namespace of the host, and with it the reach of its lock. */
  readonly place: string;
  readonly computer: string;
  readonly pid: number;
  /** Milliseconds since the epoch. */
  readonly since: number;
  /** Where it listens; null until it does. */
  readonly port: number | null;
  /** Counts up as long as the host lives. */
  readonly beat: number;
  readonly ended: boolean;
}

export const useFile = 'host.json';

/** Each entry takes the place of the last one, byte for byte, and so needs no room on a full disk. */
const length = 1024;

/**
 * Writes what `change` makes of the entry; null leaves it as it is. Before the first use there is none, nor when it is
 * damaged.
 */
export async function changeUse(
  folder: string,
  change: (found: FolderUse | null) => FolderUse | null,
  { create = false } = {},
): Promise<void> {
  const flags = constants.O_RDWR | (create ? constants.O_CREAT : 0);
  const file = await patiently(() => open(join(folder, useFile), flags, 0o600));
  try {
    const { buffer, bytesRead } = await file.read(Buffer.alloc(length), 0, length, 0);
    const next = change(parse(buffer.toString('utf8', 0, bytesRead)));
    if (next) {
      await file.write(Buffer.from(JSON.stringify(next).padEnd(length)), 0, length, 0);
    }
  } finally {
    await file.close();
  }
}

/** Null when nobody has used the folder yet, or nobody can tell who. */
export async function readUse(folder: string): Promise<FolderUse | null> {
  let use: FolderUse | null = null;
  try {
    await changeUse(folder, (found) => {
      use = found;
      return null;
    });
    return use;
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code === 'ENOENT') {
      return null;
    }
    throw error;
  }
}

function parse(text: string): FolderUse | null {
  try {
    const use = JSON.parse(text) as FolderUse | null;
    return typeof use?.id === 'string' ? use : null;
  } catch (error) {
    if (error instanceof SyntaxError) {
      return null;
    }
    throw error;
  }
}
