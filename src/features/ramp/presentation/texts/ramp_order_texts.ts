import type { Asset } from '#/core/assets/asset';
import type { CoinType } from '#/core/coins/coin_type';
import { RampMessages } from '#/l10n/ramp_messages';
import { Decimal } from '../../domain/decimal';
import { RampAssets } from '../../domain/ramp_assets';
import type { RampOrderRecord } from '../../domain/ramp_order_record';
import { rampFiat } from './ramp_money';

/** What an order buys or sells. Null: this version of the app no longer trades it. */
export function rampAssetOf(coin: CoinType, { assetId }: RampOrderRecord): Asset | null {
  return RampAssets.assetsFor(coin).find(({ id }) => id === assetId) ?? null;
}

export function rampTickerOf(coin: CoinType, order: RampOrderRecord): string {
  return rampAssetOf(coin, order)?.ticker ?? order.code.toUpperCase();
}

export function rampOrderStatus(order: RampOrderRecord): string {
  switch (order.state) {
    case null:
      return RampMessages.submitted;
    case 'awaitingDeposit':
      return depositStatus(order);
    case 'requoteRequired':
      return RampMessages.newPrice;
    default:
      return RampMessages[order.state];
  }
}

function depositStatus({ depositUncertain, hasDeposit }: RampOrderRecord): string {
  if (!hasDeposit) {
    return RampMessages.awaitingDeposit;
  }
  return depositUncertain ? RampMessages.depositUnconfirmed : RampMessages.depositIsSent;
}

// Made for each text: one that is kept would stay in the time zone that the user has left.
const clock = () => new Intl.DateTimeFormat('en-US', { timeStyle: 'short' });
const moment = () =>
  new Intl.DateTimeFormat('en-US', { month: 'short', day: 'numeric', hour: 'numeric', minute: '2-digit' });

/** What MoonPay offers in place of the first price, and how that is answered. */
export function rampRequoteMessage({ fiat, fiatAmount, quoteExpiresAt }: RampOrderRecord): string {
  const offer = Decimal.read(fiatAmount ?? '');
  if (!offer) {
    return RampMessages.newPriceInEmail;
  }
  const price = rampFiat(offer, fiat);
  return quoteExpiresAt === null
    ? RampMessages.xRampRequote(price)
    : RampMessages.xRampRequoteUntil(price, clock().format(quoteExpiresAt));
}

/** "Jan 5, 3:07 PM" */
export function rampOrderMoment({ createdAt }: RampOrderRecord): string {
  return moment().format(createdAt);
}
