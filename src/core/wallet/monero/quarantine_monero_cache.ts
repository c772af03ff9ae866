import type { FileSystem } from '#/platform/files/file_system';

/**
 * Moves a wallet's cache aside, so that the engine builds a new one from the keys file. False: there was none to move,
 * or no keys file.
 */
export async function quarantineMoneroCache(files: FileSystem, path: string): Promise<boolean> {
  if (!(await files.exists(`${path}.keys`))) {
    return false;
  }
  const hasCache = await files.exists(path);
  if (hasCache) {
    await files.rename(path, `${path}.corrupt`);
  }
  await files.delete(`${path}.unportable`);
  await files.delete(`${path}.new`);
  return hasCache;
}
