import type { Database } from '#/platform/databases/databases';
import { CacheException } from '../error/exceptions';
import { AppLogger } from '../utils/logger';
import type { AppDatabase } from './app_database';

type Access<T> = (database: Database) => Promise<T>;

/** Whatever goes wrong is a `CacheException`: `accessCache(appDatabase, 'Failed to save note', (database) => …)`. */
export async function accessCache<T>(
  appDatabase: AppDatabase,
  failure: string,
  access: Access<T>,
): Promise<T> {
  try {
    return await access(await appDatabase.database());
  } catch (error) {
    throw new CacheException(`${failure}: ${error}`);
  }
}

/** For reads that screens and background work can do without. */
export async function readCacheOr<T>(appDatabase: AppDatabase, fallback: T, read: Access<T>): Promise<T> {
  try {
    return await read(await appDatabase.database());
  } catch (error) {
    AppLogger.w(`AppDatabase: read failed (ignored): ${error}`);
    return fallback;
  }
}
