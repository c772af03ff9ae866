/*
 * Collects from the locator what a bridge needs of the app, except its permissions, which whoever
 * builds the bridge adds. The session manager is looked up at once and must be registered by then;
 * payments, snack bars and sounds are looked up at each use.
 */
import { soundServiceToken } from '#/core/feedback/sound_service';
import { type Payment, paymentToken } from '#/core/payments/payment';
import type { ScreenSession } from '#/core/session/screen_session';
import { walletSessionManagerToken } from '#/core/session/wallet_session_manager';
import { sl } from '#/toolkit/locator';
import { snackBarsToken } from '#/toolkit/overlays/snack_bars';
import type { ProviderBridgeParts } from './provider_bridge';

export interface ProviderServices extends Omit<ProviderBridgeParts, 'permissions'> {
  readonly newPayment: (session: ScreenSession) => Payment;
  readonly onSent: () => void;
}

/** What the bridges need of the rest of the app. */
export function providerServices(): ProviderServices {
  return {
    session: sl.get(walletSessionManagerToken),
    newPayment: (session) => sl.get(paymentToken, session),
    // `void` drops the result, so the bridge gets nothing to wait for.
    tellElsewhere: (message) => void sl.get(snackBarsToken).show(message),
    onSent: () => void sl.get(soundServiceToken).playSent(),
  };
}
