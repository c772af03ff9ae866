import { createHash, randomBytes } from 'node:crypto';
import { closeSync, constants, openSync } from 'node:fs';
import { readFile, stat, writeFile } from 'node:fs/promises';
import { createServer } from 'node:net';
import { join } from 'node:path';

/** macOS gives the lock together with the file; Node has no name for this flag. */
const openExclusively = 0x20;

export type FolderLock = () => void;

/**
 * Takes the folder for this process alone, as far as this machine or container sees; null when another process has it.
 * The system itself holds the lock and lets go when the process ends, however it ends.
 */
export async function lockFolder(folder: string): Promise<FolderLock | null> {
  if (process.platform === 'darwin') {
    return lockFile(join(folder, 'host.lock'));
  }
  const name = await lockName(folder);
  return listenAlone(`${process.platform === 'win32' ? '\\\\.\\pipe\\' : '\0'}rivevir-ovuvor-${name}`);
}

/**
 * The same by whatever path the folder is reached, and another one for a copy of it. Nobody who can't look inside the
 * folder knows it, and could take it first.
 */
async function lockName(folder: string): Promise<string> {
  const path = join(folder, 'host.key');
  try {
    await writeFile(path, randomBytes(32).toString('hex'), { flag: 'wx', mode: 0o600 });
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code !== 'EEXIST') {
      throw error;
    }
  }
  const { dev, ino } = await stat(folder, { bigint: true });
  return createHash('sha256')
    .update(`${dev} ${ino} ${await readFile(path, 'utf8')}`)
    .digest('hex');
}

function lockFile(path: string): FolderLock | null {
  const { O_RDWR, O_CREAT, O_NONBLOCK } = constants;
  try {
    const file = openSync(path, O_RDWR | O_CREAT | O_NONBLOCK | openExclusively, 0o600);
    return () => closeSync(file);
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code === 'EAGAIN') {
      return null;
    }
    throw error;
  }
}

/** A local socket without a file, whose name only one process at a time can have. */
function listenAlone(name: string): Promise<FolderLock | null> {
  return new Promise((resolve, reject) => {
    const server = createServer((socket) => socket.destroy());
    server.once('error', (error: NodeJS.ErrnoException) =>
      error.code === 'EADDRINUSE' ? resolve(null) : reject(error),
    );
    server.listen(name, () => resolve(() => server.close()));
    server.unref();
  });
}
