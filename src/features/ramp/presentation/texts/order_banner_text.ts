import { RampMessages } from '#/l10n/ramp_messages';
import type { RampState } from '../state/ramp_state';
import { rampRequoteMessage, rampTickerOf } from './ramp_order_texts';

/** What the user has to do for a sale. Null: nothing, or the form for sales isn't the one that shows. */
export function orderBannerText({ bannerOrder, coin, flow }: RampState): string | null {
  if (!bannerOrder || flow !== 'sell') {
    return null;
  }
  const ticker = rampTickerOf(coin, bannerOrder);
  return bannerOrder.awaitsDeposit
    ? RampMessages.xRampDepositBanner(ticker)
    : `${RampMessages.xRampRequoteBanner(ticker)} ${rampRequoteMessage(bannerOrder)}`;
}
