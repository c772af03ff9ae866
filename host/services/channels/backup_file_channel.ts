import { mkdir, open, readFile, rm } from 'node:fs/promises';
import { homedir } from 'node:os';
import { basename, join, parse } from 'node:path';
import { backupFileChannel } from '#/platform/channels/backup_file';
import { ChannelError } from '#/platform/channels/channels';
import { replaceFile } from '../../storage/atomic_file';
import type { HostChannel } from './host_channel';

/** Saves where downloads go, for browsers that can't ask where a file is to be saved. */
export function createBackupFileChannel(folder: () => Promise<string> = downloadFolder): HostChannel {
  return {
    name: backupFileChannel,
    connect: () => ({
      async save(value) {
        const { bytes, name } = value as { readonly bytes?: unknown; readonly name?: unknown };
        if (!(bytes instanceof Uint8Array) || typeof name !== 'string' || basename(name) !== name) {
          throw new ChannelError('bad_arguments', 'save needs a name and bytes');
        }
        const path = await reserveName(await folder(), name);
        try {
          await replaceFile(path, bytes, `${path}.part`);
        } catch (error) {
          await rm(path, { force: true });
          throw error;
        }
        return true;
      },
    }),
  };
}

/** "Backup.x", "Backup (1).x" and so on: what lies there may be the only good backup. */
async function reserveName(folder: string, name: string): Promise<string> {
  await mkdir(folder, { recursive: true });
  const { ext, name: stem } = parse(name);
  for (let copy = 0; ; copy += 1) {
    const path = join(folder, copy === 0 ? name : `${stem} (${copy})${ext}`);
    try {
      await (await open(path, 'wx', 0o600)).close();
      return path;
    } catch (error) {
      if ((error as NodeJS.ErrnoException).code !== 'EEXIST') {
        throw error;
      }
    }
  }
}

/** Linux names it in the user's language. */
async function downloadFolder(): Promise<string> {
  const home = homedir();
  const usual = join(home, 'Downloads');
  if (process.platform !== 'linux') {
    return usual;
  }
  try {
    const folders = await readFile(join(home, '.config', 'user-dirs.dirs'), 'utf8');
    const [, folder] = /^XDG_DOWNLOAD_DIR="(.+)"$/m.exec(folders) ?? [];
    return folder?.replace(/^\$HOME/, home) ?? usual;
  } catch {
    // Not every desktop has such a list.
    return usual;
  }
}
