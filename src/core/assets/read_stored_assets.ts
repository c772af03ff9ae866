import { jsonList } from '../utils/json_list';
import { AppLogger } from '../utils/logger';
import { parseJson } from '../utils/parse_json';
import type { Asset } from './asset';
import { assetFromJson } from './asset_from_json';

/** The assets of a stored list, up to the first that can't be read. `warning` then begins the log line. */
export function readStoredAssets(text: string | null, warning: string): Asset[] {
  const assets: Asset[] = [];
  try {
    for (const json of jsonList(parseJson(text ?? '[]'))) {
      assets.push(assetFromJson(json));
    }
  } catch (error) {
    AppLogger.w(`${warning}: ${error}`);
  }
  return assets;
}
