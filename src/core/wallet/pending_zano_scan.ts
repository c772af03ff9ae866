import type { FileSystem } from '#/platform/files/file_system';

/** The file that says that a restored wallet has not been scanned to its end yet. What is in it doesn't matter. */
export function zanoScanPendingMarkerPath(walletPath: string): string {
  return `${walletPath}.scan-pending`;
}

export function hasPendingZanoScan(files: FileSystem, walletPath: string): Promise<boolean> {
  return files.exists(zanoScanPendingMarkerPath(walletPath));
}
