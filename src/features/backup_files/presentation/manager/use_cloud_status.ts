/*
 * Reads a status on mount and again on each refresh, and keeps only the answer of the newest read.
 */
import { useCallback, useEffect, useRef, useState } from 'react';
import type { CloudBackupStatus } from '#/core/backup/sync/cloud_backup_status';
import { errorType } from '#/core/utils/error_type';
import { AppLogger } from '#/core/utils/logger';

/** How the cloud backup stands, and how to read it once more. Null: unknown. */
export function useCloudStatus(
  readStatus: (() => Promise<CloudBackupStatus>) | null,
): [status: CloudBackupStatus | null, refresh: () => void] {
  const [status, setStatus] = useState<CloudBackupStatus | null>(null);
  const reads = useRef(0);
  // Holds the first render's function, so refresh needs no dependencies and the effect runs once
  // per mount.
  const read = useRef(readStatus);
  const refresh = useCallback(async () => {
    reads.current += 1;
    const current = reads.current;
    let next: CloudBackupStatus | null = null;
    try {
      next = (await read.current?.()) ?? null;
    } catch (error) {
      AppLogger.w(`BackupManager: the cloud backup could not be read (${errorType(error)}).`);
    }
    // If read 2 starts while read 1 is pending, read 1 compares 1 with 2 and is dropped.
    if (current === reads.current) {
      setStatus(next);
    }
  }, []);
  useEffect(() => void refresh(), [refresh]);
  return [status, refresh];
}
