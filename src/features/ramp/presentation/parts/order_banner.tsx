/*
 * Shows a notice for the order in state.bannerOrder, from which the user can resume its deposit or
 * dismiss it.
 */
import { RampMessages } from '#/l10n/ramp_messages';
import type { RampScreenProps } from '../ramp_screen_props';
import { RampBannerDismissed, RampDepositResumed } from '../state/ramp_event';
import { orderBannerText } from '../texts/order_banner_text';
import { RampNoticeCard } from './ramp_notice_card';

/** The sale that the user has to do something for, if there is one. */
export function OrderBanner({ state, add }: RampScreenProps) {
  const { bannerOrder: order, depositStage, opening } = state;
  const text = orderBannerText(state);
  // Both have to be there: an order without a text gets no card.
  if (!order || text === null) {
    return null;
  }
  const { awaitsDeposit, externalTransactionId: orderId } = order;
  // A running deposit takes away the button but not the notice, so the deposit can't be resumed
  // twice from here.
  const canSend = awaitsDeposit && !opening && depositStage === 'none';
  return (
    <RampNoticeCard
      text={text}
      action={
        canSend
          ? { label: RampMessages.sendNow, onPressed: () => add(new RampDepositResumed({ orderId })) }
          : undefined
      }
      onDismiss={() => add(new RampBannerDismissed({ orderId }))}
    />
  );
}
