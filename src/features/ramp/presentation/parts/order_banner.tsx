import { RampMessages } from '#/l10n/ramp_messages';
import type { RampScreenProps } from '../ramp_screen_props';
import { RampBannerDismissed, RampDepositResumed } from '../state/ramp_event';
import { rampRequoteMessage, rampTickerOf } from '../texts/ramp_order_texts';
import { RampNoticeCard } from './ramp_notice_card';

/** The sale that the user has to do something for, if there is one. */
export function OrderBanner({ state, add }: RampScreenProps) {
  const { bannerOrder: order, coin, depositStage, flow, opening } = state;
  if (!order || flow !== 'sell') {
    return null;
  }
  const { awaitsDeposit, externalTransactionId: orderId } = order;
  const ticker = rampTickerOf(coin, order);
  const canSend = awaitsDeposit && !opening && depositStage === 'none';
  return (
    <RampNoticeCard
      text={
        awaitsDeposit
          ? RampMessages.xRampDepositBanner(ticker)
          : `${RampMessages.xRampRequoteBanner(ticker)} ${rampRequoteMessage(order)}`
      }
      action={
        canSend
          ? { label: RampMessages.sendNow, onPressed: () => add(new RampDepositResumed({ orderId })) }
          : undefined
      }
      onDismiss={() => add(new RampBannerDismissed({ orderId }))}
    />
  );
}
