/*
 * Switches between the ordinary screen for payments and the one for other chains. While it is off,
 * it renders its children and hands them the means to turn it on, by a switch or by a scanned
 * request. While it is on, it draws the form, the review or the status in their place, as the step
 * of the bloc says. The bloc is made in either case, so turning off hides the form without
 * emptying it.
 */
import { useEffect, useState } from 'react';
import { soundServiceToken } from '#/core/feedback/sound_service';
import { errorType } from '#/core/utils/error_type';
import { AppLogger } from '#/core/utils/logger';
import { ZareriBackground } from '#/design_system/surfaces/zareri_background';
import type {
  SendPrivatePay,
  SendPrivatePayHostProps,
} from '#/features/send/presentation/form/send_private_pay';
import { PrivatePayMessages } from '#/l10n/private_pay_messages';
import { sl } from '#/toolkit/locator';
import { usePopScope } from '#/toolkit/navigation/use_pop_scope';
import { useRouter } from '#/toolkit/navigation/use_router';
import { useBloc } from '#/toolkit/use_bloc';
import { useBlocListener } from '#/toolkit/use_bloc_listener';
import { useBlocState } from '#/toolkit/use_bloc_state';
import { isPrivatePayRequest, paymentRequestOfScan, privatePayNetworkOf } from '../domain/handoff';
import { PrivatePayForm } from './form/private_pay_form';
import { PrivatePaySwitch } from './parts/private_pay_switch';
import { showPrivatePayIntroSheet } from './parts/show_private_pay_intro_sheet';
import { privatePayBlocToken } from './private_pay_bloc';
import {
  PrivatePayEditRequested,
  type PrivatePayEvent,
  PrivatePayRequestReceived,
  PrivatePayStarted,
} from './private_pay_event';
import { privatePayIntroStoreToken } from './private_pay_intro_store';
import { PrivatePayReviewView } from './review/private_pay_review_view';
import { PrivatePayStatusView } from './status/private_pay_status_view';

/** Lets the screen for payments pay on other chains, too. What was begun there stays while the user looks away. */
export function PrivatePayHost({
  walletId,
  balances,
  buildSyncGate,
  scan,
  onOrdinaryRequest,
  onLeave,
  children,
}: SendPrivatePayHostProps) {
  const router = useRouter();
  const [isOn, setIsOn] = useState(false);
  const pay = useBloc(() => sl.get(privatePayBlocToken, walletId));
  const state = useBlocState(pay, (state) => state);
  const { step } = state;
  // biome-ignore lint/correctness/useExhaustiveDependencies: New balances are the reason to read them.
  useEffect(() => {
    // Runs on turning on and again with each new `balances`, but reads nothing while the ordinary
    // screen is shown.
    if (isOn) {
      pay.add(new PrivatePayStarted());
    }
  }, [pay, isOn, balances]);
  useBlocListener(pay, (now, before) => {
    // Compares with the state before, so the sound comes once on entering the status and not with
    // each later change there.
    if (now.step === 'status' && before.step !== 'status') {
      void sl.get(soundServiceToken).playSent();
    }
  });
  // A system back leads from the review to the form. Nothing leads away from a payment that is on its way.
  usePopScope(!isOn || step !== 'review', () => pay.add(new PrivatePayEditRequested()));

  const add = (event: PrivatePayEvent) => pay.add(event);
  const turnOff = () => setIsOn(false);
  if (!isOn) {
    const privatePay: SendPrivatePay = {
      buildSwitch: (onTap) => <PrivatePaySwitch isOn={false} onTap={onTap} />,
      turnOn() {
        setIsOn(true);
        const intro = sl.get(privatePayIntroStoreToken);
        if (!intro.seen) {
          // Not awaited: the sheet opens in any case. If the note can't be saved, only the type of
          // the error is logged, and the intro will come up again.
          intro.markSeen().catch((error) => AppLogger.w(`PrivatePay: intro not noted: ${errorType(error)}`));
          void showPrivatePayIntroSheet(router);
        }
      },
      canPay: (text) => privatePayNetworkOf(text) !== null,
      // Tells the caller whether the request was taken. On false nothing has changed here, and the
      // request is still the caller's to handle.
      handOver(scanned, raw) {
        const request = paymentRequestOfScan(scanned);
        const isTaken = isPrivatePayRequest(request);
        if (isTaken) {
          setIsOn(true);
          // Can be added before the form is drawn, since the bloc already exists while the switch
          // is off.
          add(new PrivatePayRequestReceived({ request, raw }));
        }
        return isTaken;
      },
    };
    return children(privatePay);
  }
  const screen = { state, add, onLeave };
  const drawStep = () => {
    switch (step) {
      case 'review':
        return <PrivatePayReviewView {...screen} />;
      case 'status':
        return <PrivatePayStatusView {...screen} />;
      case 'form':
        // The gate takes the place of the form alone. A review or a payment under way stays
        // visible, and without a gate the form is drawn.
        return (
          buildSyncGate?.(PrivatePayMessages.title) ?? (
            <PrivatePayForm
              {...screen}
              scan={scan}
              onTurnOff={turnOff}
              onZanoRequest={(request) => {
                // A request for Zano itself belongs to the ordinary screen, so this one is turned
                // off and the request passed on.
                turnOff();
                onOrdinaryRequest(request);
              }}
            />
          )
        );
    }
  };
  return <ZareriBackground>{drawStep()}</ZareriBackground>;
}
