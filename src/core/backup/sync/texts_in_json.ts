import { isJsonObject } from '../../utils/json_object';

/** The texts of a list. Anything else is left out. */
export function textsIn(json: unknown): string[] {
  return Array.isArray(json) ? json.filter((item) => typeof item === 'string') : [];
}

/** The members of an object that are texts. */
export function textMapIn(json: unknown): ReadonlyMap<string, string> {
  const members = isJsonObject(json) ? Object.entries(json) : [];
  return new Map(members.filter((member): member is [string, string] => typeof member[1] === 'string'));
}
