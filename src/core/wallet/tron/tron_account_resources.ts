/*
 * Asks the node for an account's resources and reduces each pair of limit and usage to what is
 * left. Parsing is apart from the request, so an answer already at hand can be parsed without a
 * node.
 */
import type { JsonObject } from '../../utils/json_object';
import { tronInteger } from './tron_integer';
import type { TronRpc } from './tron_rpc_client';

/** What an account can still use without paying. */
export interface TronAccountResources {
  readonly freeBandwidth: bigint;
  readonly stakedBandwidth: bigint;
  readonly availableEnergy: bigint;
}

export async function readTronResources(rpc: TronRpc, address: string): Promise<TronAccountResources> {
  return parseTronResources(await rpc.post('getaccountresource', { address, visible: true }));
}

export function parseTronResources(answer: JsonObject): TronAccountResources {
  // Takes the names of two members in the answer, as the node reports a limit and its usage
  // separately.
  const left = (limit: string, used: string): bigint => {
    const rest = tronInteger(answer[limit]) - tronInteger(answer[used]);
    // Usage can exceed the limit. With a limit of 600 and 650 used, the result is 0 and not -50,
    // so a quote never sees a negative allowance.
    return rest > 0n ? rest : 0n;
  };
  return {
    freeBandwidth: left('freeNetLimit', 'freeNetUsed'),
    stakedBandwidth: left('NetLimit', 'NetUsed'),
    availableEnergy: left('EnergyLimit', 'EnergyUsed'),
  };
}
