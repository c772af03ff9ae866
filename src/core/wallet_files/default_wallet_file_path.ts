import type { FileSystem } from '#/platform/files/file_system';

/** Where a wallet's main file lies. Its other files have the same path with a suffix. */
export function defaultWalletFilePath({ folders }: Pick<FileSystem, 'folders'>, walletId: string): string {
  return `${folders.applicationSupport}/wallet_${walletId}`;
}
