import { isJsonObject, type JsonObject } from '../../../utils/json_object';
import { WholeDouble } from './whole_double';

/** Like `isJsonObject`, which also takes a double for an object. */
export function isJsonMap(json: unknown): json is JsonObject {
  return isJsonObject(json) && !(json instanceof WholeDouble);
}
