import { type AppFolders, FileSystemError } from './file_system';

/** The roots that the app knows. Stored paths begin with one of them, so these names never change. */
export const appFolders: AppFolders = {
  applicationSupport: '/support',
  databases: '/databases',
  documents: '/documents',
  temporary: '/temporary',
};

const roots = new Set<string>(Object.values(appFolders));

/** "/support/profiles/a" → ["support", "profiles", "a"]. Throws for anything but a plain path below a root. */
export function splitAppPath(path: string): string[] {
  const [start, ...parts] = path.split('/');
  if (start !== '' || !roots.has(`/${parts[0]}`)) {
    throw outsideAppFolders(path, 'it does not begin with a folder of the app');
  }
  if (parts.some((part) => part === '' || part === '.' || part === '..' || part.includes('\0'))) {
    throw outsideAppFolders(path, 'a part of it is not a plain name');
  }
  return parts;
}

/** The roots themselves are neither moved, replaced nor deleted. */
export function refuseRoot(path: string): void {
  if (roots.has(path)) {
    throw outsideAppFolders(path, 'it is a root folder of the app');
  }
}

export function outsideAppFolders(path: string, reason: string): FileSystemError {
  return new FileSystemError('OutsideAppFolders', path, `The path is refused: ${reason}.`);
}

export function notFound(path: string): FileSystemError {
  return new FileSystemError('NotFound', path, `There is nothing at "${path}".`);
}
