import { RampScreenMessages } from '#/l10n/ramp_screen_messages';
import type { RampFlow } from '../../domain/ramp_flow';
import type { RampUnavailable } from '../state/ramp_fields';

const reasons: Readonly<Record<RampUnavailable, string | Readonly<Record<RampFlow, string>>>> = {
  notConfigured: RampScreenMessages.notAvailableYet,
  regionBlocked: { buy: RampScreenMessages.noBuyingHere, sell: RampScreenMessages.noSellingHere },
  noAssets: { buy: RampScreenMessages.nothingToBuy, sell: RampScreenMessages.nothingToSell },
  sandboxNeedsTestnet: RampScreenMessages.testModeNeedsTestnet,
  liveNeedsMainnet: RampScreenMessages.walletOnTestnet,
};

/** Why nothing can be bought or sold here. */
export function rampUnavailableMessage(reason: RampUnavailable, flow: RampFlow): string {
  const text = reasons[reason];
  return typeof text === 'string' ? text : text[flow];
}
