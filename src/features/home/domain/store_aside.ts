import { AppLogger } from '#/core/utils/logger';

/** For what the home remembers beside its work: nobody waits for the write, and without it little is lost. */
export function storeAside(write: Promise<unknown>): void {
  write.catch((error) => AppLogger.w(`Home: not stored: ${error}`));
}
