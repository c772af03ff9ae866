import { existsSync, lstatSync, realpathSync } from 'node:fs';
import { basename, dirname, join, sep } from 'node:path';
import { outsideAppFolders, splitAppPath } from '#/platform/files/app_path';
import { FileSystemError } from '#/platform/files/file_system';

export interface AppPaths {
  /**
   * The real path behind a virtual one such as "/databases/app.db"; the file need not exist. Throws a
   * `FileSystemError` for anything that would lie outside the app's folders, through a link too, and while they are gone.
   */
  resolve(virtualPath: string): string;
}

/** Maps the app's paths below the data folder. */
export function createAppPaths(dataFolder: string): AppPaths {
  const realDataFolder = realpathSync(dataFolder);

  return {
    resolve(virtualPath) {
      const parts = splitAppPath(virtualPath);
      // There a backslash separates folders, and a colon names a drive or a hidden stream of a file.
      if (process.platform === 'win32' && parts.some((part) => /[\\:]/.test(part))) {
        throw outsideAppFolders(virtualPath, 'a part of it is not a plain name');
      }
      const real = realLocation(join(realDataFolder, ...parts));
      const realRoot = join(realDataFolder, parts[0] ?? '');
      if (real !== realRoot && !real?.startsWith(realRoot + sep)) {
        throw outsideAppFolders(virtualPath, 'a link leads out of the folders of the app');
      }
      // On a disk that is gone for a moment nothing is "not found": whoever took it for that would begin anew over it.
      if (!existsSync(realRoot)) {
        throw new FileSystemError('OutOfReach', virtualPath, 'The data folder is out of reach.');
      }
      return join(dataFolder, ...parts);
    },
  };
}

/** Where the path really lies, with every link followed; null behind a link that leads nowhere. */
function realLocation(path: string): string | null {
  try {
    return realpathSync(path);
  } catch (error) {
    const { code } = error as NodeJS.ErrnoException;
    if (code === 'ELOOP' || (code === 'ENOENT' && lstatSync(path, { throwIfNoEntry: false }))) {
      return null;
    }
    if (code !== 'ENOENT' && code !== 'ENOTDIR') {
      throw error;
    }
  }
  const parent = realLocation(dirname(path));
  return parent === null ? null : join(parent, basename(path));
}
