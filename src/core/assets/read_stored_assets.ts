import { jsonList } from '../utils/json_list';
import { isJsonObject, type JsonObject } from '../utils/json_object';
import { AppLogger } from '../utils/logger';
import { parseJson } from '../utils/parse_json';
import type { Asset } from './asset';
import { assetFromJson } from './asset_from_json';

interface StoredAssets {
  readonly assets: readonly Asset[];
  /** Entries of which only the id can be read, as they are stored. */
  readonly unreadable: readonly JsonObject[];
  /** Whether there may have been others, of which nobody knows anything. */
  readonly isIncomplete: boolean;
}

/** What a stored list holds. `warning` begins the log line for each entry that can't be read. */
export function readStoredAssets(text: string | null, warning: string): StoredAssets {
  const assets: Asset[] = [];
  const unreadable: JsonObject[] = [];
  const warn = (error: unknown) => AppLogger.w(`${warning}: ${error}`);
  let entries: readonly unknown[] = [];
  let isIncomplete = false;
  try {
    entries = jsonList(parseJson(text ?? '[]'));
  } catch (error) {
    warn(error);
    isIncomplete = true;
  }
  for (const entry of entries) {
    try {
      assets.push(assetFromJson(entry));
    } catch (error) {
      warn(error);
      if (isJsonObject(entry) && typeof entry.id === 'string') {
        unreadable.push(entry);
      } else {
        isIncomplete = true;
      }
    }
  }
  return { assets, unreadable, isIncomplete };
}
