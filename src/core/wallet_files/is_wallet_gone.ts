import type { FileSystem } from '#/platform/files/file_system';

/**
 * True only when the wallet's folder could be read and has nothing of the wallet, not even a file that was set aside
 * as damaged. Fails when the folder can't be read: what is lost with a wrong "yes" can't be had again.
 */
export async function isWalletGone(files: FileSystem, path: string): Promise<boolean> {
  const end = path.lastIndexOf('/');
  const entries = await files.list(path.slice(0, end));
  const names = new Set(entries.map((entry) => entry.name));
  return ['', '.keys', '.corrupt'].every((suffix) => !names.has(path.slice(end + 1) + suffix));
}
