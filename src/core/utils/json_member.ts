import { isJsonObject } from './json_object';

/** What lies at the end of the names, one object within the other; undefined where the way breaks off. */
export function jsonMember(json: unknown, ...names: readonly string[]): unknown {
  return names.reduce((value, name) => (isJsonObject(value) ? value[name] : undefined), json);
}
