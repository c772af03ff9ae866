import { jsonList } from '../../../utils/json_list';
import { isJsonObject } from '../../../utils/json_object';
import { JsonRecord } from '../../../utils/json_record';
import { parseJson } from '../../../utils/parse_json';

/** How far the histories of several addresses have been read. */
export interface MergedCursor {
  /** By address: the last signature that was taken. */
  readonly positions: ReadonlyMap<string, string>;
  /** Addresses whose history has been read to its end. */
  readonly done: ReadonlySet<string>;
  /** Where addresses without a position begin; null for the newest. */
  readonly everyBefore: string | null;
}

export const MergedCursor = {
  /** A signature alone stands for "everything before it". */
  parse(text: string | null): MergedCursor {
    if (text === null || !text.startsWith('{')) {
      return { positions: new Map(), done: new Set(), everyBefore: text };
    }
    const json = parseJson(text);
    const { before, done } = isJsonObject(json) ? json : {};
    const positions = new JsonRecord(before);
    return {
      positions: new Map(Object.keys(before ?? {}).map((address) => [address, positions.text(address)])),
      done: new Set(jsonList(done).map(String)),
      everyBefore: new JsonRecord(json).textOrNull('every'),
    };
  },

  encode({ done, everyBefore, positions }: MergedCursor): string {
    return JSON.stringify({
      before: Object.fromEntries(positions),
      done: [...done],
      ...(everyBefore !== null && { every: everyBefore }),
    });
  },
};
