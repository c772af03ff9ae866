import type { JsonObject } from '../../utils/json_object';
import { firstMember } from '../engine/engine_value';

/** Whether the answer to "validate_address" says yes. */
export function parseAddressValidation(reply: JsonObject): boolean {
  return firstMember(reply, 'valid', 'is_valid', 'address_valid') === true;
}
