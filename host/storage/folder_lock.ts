import { createHash } from 'node:crypto';
import { closeSync, constants, openSync } from 'node:fs';
import { realpath } from 'node:fs/promises';
import { createServer } from 'node:net';
import { join } from 'node:path';

/** macOS gives the lock together with the file; Node has no name for this flag. */
const openExclusively = 0x20;

export type FolderLock = () => void;

/**
 * Takes the folder for this process alone; null when another process has it. The system itself holds the lock
 * and lets go when the process ends, however it ends: none is ever left behind by a crash or a power cut.
 */
export async function lockFolder(folder: string): Promise<FolderLock | null> {
  if (process.platform === 'darwin') {
    return lockFile(join(folder, 'host.lock'));
  }
  const id = createHash('sha256')
    .update(await realpath(folder))
    .digest('hex');
  return listenAlone(`${process.platform === 'win32' ? '\\\\.\\pipe\\' : '\0'}rivevir-ovuvor-${id}`);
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
