import { TransactionException } from '../../error/exceptions';
import type { JsonObject } from '../../utils/json_object';
import { firstMember } from './engine_value';

/** The params of "register_alias". */
export function buildRegisterAliasParams(address: string, alias: string): JsonObject {
  return { al: { alias, address, tracking_key: '', comment: '' }, authority_key: '' };
}

/** Gives the transaction's id. */
export function parseRegisterAliasResult(reply: JsonObject): string {
  const id = firstMember(reply, 'tx_id', 'tx_hash', 'txid');
  if (typeof id !== 'string' || id === '') {
    throw new TransactionException('register_alias did not return a tx id');
  }
  return id;
}
