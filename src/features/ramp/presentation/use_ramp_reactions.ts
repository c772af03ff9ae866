import { useRef } from 'react';
import type { CoinType } from '#/core/coins/coin_type';
import { speak } from '#/design_system/views/speak';
import { sl } from '#/toolkit/locator';
import { useRouter } from '#/toolkit/navigation/use_router';
import { readingTime } from '#/toolkit/overlays/reading_time';
import { snackBarsToken } from '#/toolkit/overlays/snack_bars';
import { useBlocListener } from '#/toolkit/use_bloc_listener';
import type { RampSession } from '../domain/ramp_session';
import { openProviderPage } from '../provider_page/open_provider_page';
import { showSellDepositSheet } from './deposit/show_sell_deposit_sheet';
import type { RampBloc } from './state/ramp_bloc';
import { RampDepositDismissed, RampOrdersRefreshed, RampWidgetClosed } from './state/ramp_event';
import type { RampNotice } from './state/ramp_fields';
import { orderBannerText } from './texts/order_banner_text';
import { rampNoticeText } from './texts/ramp_notice_text';

/** What happens once: MoonPay's page, the payment that ends a sale, and what is said about both. */
export function useRampReactions(ramp: RampBloc): void {
  const router = useRouter();
  const isDepositOpen = useRef(false);

  const say = (notice: RampNotice, coin: CoinType) => {
    const text = rampNoticeText(notice, coin);
    sl.get(snackBarsToken).replace(text, { durationMs: readingTime(text) });
  };
  const openPage = async (session: RampSession) => {
    const result = await openProviderPage(router, session);
    ramp.add(new RampWidgetClosed({ session, result }));
  };
  const openDeposit = async () => {
    if (isDepositOpen.current) {
      return;
    }
    isDepositOpen.current = true;
    await showSellDepositSheet(router, ramp);
    isDepositOpen.current = false;
    if (ramp.state.depositStage === 'ready') {
      ramp.add(new RampDepositDismissed());
      // What is known of the order now brings the banner, which leads back to the sheet.
      ramp.add(new RampOrdersRefreshed());
    }
  };

  useBlocListener(ramp, (now, before) => {
    if (now.notice && now.notice !== before.notice) {
      say(now.notice, now.coin);
    }
    // It comes some time after MoonPay's page has gone, above where the focus is by then.
    const banner = orderBannerText(now);
    if (banner !== null && banner !== orderBannerText(before)) {
      speak(banner);
    }
    if (now.session && !before.session) {
      void openPage(now.session);
    }
    if (now.depositStage === 'ready' && before.depositStage !== 'ready') {
      void openDeposit();
    }
  });
}
