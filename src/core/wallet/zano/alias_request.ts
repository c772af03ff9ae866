import { BroadcastUncertainException } from '../../error/transaction_errors';
import type { JsonObject } from '../../utils/json_object';
import { firstMember } from './engine_value';

/** The params of "register_alias". */
export function buildRegisterAliasParams(address: string, alias: string): JsonObject {
  return { al: { alias, address, tracking_key: '', comment: '' }, authority_key: '' };
}

/** Gives the transaction's id. Without one the alias may be paid for all the same. */
export function parseRegisterAliasResult(reply: JsonObject): string {
  const id = firstMember(reply, 'tx_id', 'tx_hash', 'txid');
  if (typeof id !== 'string' || id === '') {
    throw new BroadcastUncertainException('register_alias did not return a tx id');
  }
  return id;
}
