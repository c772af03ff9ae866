/*
 * Pairs an address with the amount it is to get. A gateway address throws a `CompanionRefusal`
 * instead, so a destination that comes back from here has `isGateway` false.
 */
import { isGatewayZanoAddress } from '#/core/coins/zano_address';
import { CompanionRefusal } from '../companion_refusal';
import type { CompanionAmountLine, CompanionTransferDestination } from '../companion_requests';

/** Gateways are refused for now. */
export function payeeOf(address: string, amount: CompanionAmountLine): CompanionTransferDestination {
  const isGateway = isGatewayZanoAddress(address);
  if (isGateway) {
    throw new CompanionRefusal('Gateway addresses are temporarily disabled on the Zano network');
  }
  return { address, amount, isGateway };
}
