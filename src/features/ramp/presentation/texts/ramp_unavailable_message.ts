/*
 * Finds the text that tells why the ramp can't be used, worded by flow where buying and selling
 * differ.
 */
import { RampMessages } from '#/l10n/ramp_messages';
import type { RampFlow } from '../../domain/ramp_flow';
import type { RampUnavailable } from '../state/ramp_fields';

/**
 * A plain string serves both flows, a pair has one text for each. The Record type demands an entry
 * for any reason added to RampUnavailable.
 */
const reasons: Readonly<Record<RampUnavailable, string | Readonly<Record<RampFlow, string>>>> = {
  notConfigured: RampMessages.notAvailableYet,
  regionBlocked: { buy: RampMessages.noBuyingHere, sell: RampMessages.noSellingHere },
  noAssets: { buy: RampMessages.nothingToBuy, sell: RampMessages.nothingToSell },
  sandboxNeedsTestnet: RampMessages.testModeNeedsTestnet,
  liveNeedsMainnet: RampMessages.walletOnTestnet,
};

/** Why nothing can be bought or sold here. */
export function rampUnavailableMessage(reason: RampUnavailable, flow: RampFlow): string {
  const text = reasons[reason];
  return typeof text === 'string' ? text : text[flow];
}
