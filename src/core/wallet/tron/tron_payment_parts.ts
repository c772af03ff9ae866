import type { DeviceClock } from '#/platform/clock/device_clock';
import type { TronAccess } from './tron_access';
import { readTronResources, type TronAccountResources } from './tron_account_resources';
import type { TronAccountState } from './tron_account_state';
import type { TronBalances } from './tron_balances';
import type { TronChainFees } from './tron_chain_fees';
import type { TronPrices } from './tron_prices';
import { parseTronBlock, type TronRefBlock } from './tron_ref_block';
import type { TronRpc } from './tron_rpc_client';

/** What payments and calls are built with. */
export interface TronPaymentParts {
  readonly access: TronAccess;
  readonly balances: TronBalances;
  readonly clock: DeviceClock;
  readonly prices: TronPrices;
}

/** All that a transaction of the wallet depends on. */
export interface TronSender {
  readonly address: string;
  readonly state: TronAccountState;
  readonly resources: TronAccountResources;
  readonly head: TronRefBlock;
  readonly fees: TronChainFees;
}

export async function readTronSender(
  { access, balances, prices }: TronPaymentParts,
  rpc: TronRpc,
): Promise<TronSender> {
  const { base58: address } = access.account();
  const [state, resources, head, fees] = await Promise.all([
    balances.readAccount(rpc, address),
    readTronResources(rpc, address),
    readTronHead(rpc),
    prices.fees(rpc),
  ]);
  return { address, state, resources, head, fees };
}

export async function readTronHead(rpc: TronRpc): Promise<TronRefBlock> {
  return parseTronBlock(await rpc.post('getnowblock'));
}
