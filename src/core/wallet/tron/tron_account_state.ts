import { FormatException } from '#/toolkit/format_exception';
import { jsonMember } from '../../utils/json_member';
import { isJsonObject, type JsonObject } from '../../utils/json_object';
import { tronInteger } from './tron_integer';
import type { TronRpc } from './tron_rpc_client';

/** What the chain knows of an account. */
export interface TronAccountState {
  /** False until somebody has paid it TRX. */
  readonly isActivated: boolean;
  readonly balanceSun: bigint;
  /** Whether the account's own key alone can still spend. */
  readonly acceptsOwnKey: boolean;
}

export async function readTronAccount(rpc: TronRpc, address: string): Promise<TronAccountState> {
  const answer = await rpc.post('getaccount', { address, visible: true });
  const isActivated = answer.address !== undefined || answer.balance !== undefined;
  const balance = String(answer.balance ?? 0);
  if ((!isActivated && Object.keys(answer).length > 0) || !/^\d+$/.test(balance)) {
    throw new FormatException('not a TRON account'); // Else it would pass for an empty one.
  }
  return {
    isActivated,
    balanceSun: BigInt(balance),
    acceptsOwnKey: tronOwnerPermissionAccepts(answer, address),
  };
}

/** Of one of the chain's own tokens (TRC-10), by its number. */
export async function readTrc10Balance(rpc: TronRpc, address: string, number: string): Promise<bigint> {
  const { assetV2: held } = await rpc.post('getaccount', { address, visible: true });
  const found = Array.isArray(held) ? held.find((one) => jsonMember(one, 'key') === number) : null;
  return tronInteger(jsonMember(found, 'value'));
}

/** False: the owner has given the account to other keys, and the network refuses this one. */
export function tronOwnerPermissionAccepts(
  { owner_permission: permission }: JsonObject,
  address: string,
): boolean {
  if (!isJsonObject(permission) || !Array.isArray(permission.keys)) {
    return true;
  }
  const threshold = tronInteger(permission.threshold);
  return permission.keys.some(
    (key) => jsonMember(key, 'address') === address && tronInteger(jsonMember(key, 'weight')) >= threshold,
  );
}
