import type { DeskParts } from '../provider_desk';
import type { SwapOrder, SwapStep } from '../swap_order';
import { SwapRefusal } from '../swap_request';
import type { WireBridgeStatus } from './bridge_answers';
import type { BridgePrices } from './bridge_prices';

/** What the parts of the bridge share. */
export interface BridgeParts extends Omit<DeskParts, 'prices'> {
  readonly prices: BridgePrices;
  readonly status: () => WireBridgeStatus;
}

export const closed = new SwapRefusal('The bridge is closed right now (DISABLED)', 503);

/** From the deposit on. What hasn't begun is told as something that nobody knows. */
const codes: Readonly<Partial<Record<SwapStep, number>>> = {
  confirming: 0,
  exchanging: 1,
  sending: 2,
  success: 3,
  failed: -1,
  refunded: -2,
  expired: -3,
};
const unknownCode = 4;

export function codeOf({ step }: SwapOrder, { lie }: BridgeParts): number {
  return lie() === 'back' ? unknownCode : (codes[step] ?? unknownCode);
}
