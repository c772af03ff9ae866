import type { JsonObject } from '../../utils/json_object';

/** The params of "register_alias". */
export function buildRegisterAliasParams(address: string, alias: string): JsonObject {
  return { al: { alias, address, tracking_key: '', comment: '' }, authority_key: '' };
}
