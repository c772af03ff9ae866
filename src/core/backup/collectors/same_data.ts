import { equals } from '#/toolkit/equality';
import type { JsonObject } from '../../utils/json_object';
import { canonicalJson } from '../format/json/canonical_json';

/** Whether two records hold the same. Thousands are compared in one go, and nearly all are equal at the first look. */
export function sameData(a: JsonObject | null, b: JsonObject | null): boolean {
  return equals(a, b) || (a !== null && b !== null && canonicalJson(a) === canonicalJson(b));
}
