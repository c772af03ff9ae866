/*
 * Shows the send form for the open wallet, or a notice when there is none. The wallet's id selects
 * a bloc, whose state flows down into the view while the user's actions flow back as events. A
 * listener on the same bloc opens the prerequisite sheet and plays the sound of a sent payment.
 * When a private pay host is given and the coin offers it, that host wraps the view and passes it
 * extra data. Closing the page discards the pending scan target.
 */
import { useInsertionEffect, useMemo } from 'react';
import { soundServiceToken } from '#/core/feedback/sound_service';
import type { ScanResult } from '#/core/payment_links/scan_result';
import { offersPrivatePay } from '#/core/private_pay/offers_private_pay';
import { pendingSendTargetToken } from '#/core/session/pending_send_target';
import { useToldFailure } from '#/core/session/told_failure';
import { ActiveSessionScope } from '#/design_system/views/active_session_scope';
import { NoWalletSelectedView } from '#/design_system/views/no_wallet_selected_view';
import { ScanAddressPage } from '#/features/scanner/presentation/scan_address_page';
import { sl } from '#/toolkit/locator';
import { slideUpStyle } from '#/toolkit/navigation/page_style';
import type { RouteMatch } from '#/toolkit/navigation/route_definition';
import { usePopScope } from '#/toolkit/navigation/use_pop_scope';
import { useRoute } from '#/toolkit/navigation/use_route';
import { useRouter } from '#/toolkit/navigation/use_router';
import { useBloc } from '#/toolkit/use_bloc';
import { useBlocListener } from '#/toolkit/use_bloc_listener';
import { useBlocState } from '#/toolkit/use_bloc_state';
import { sendFormSheets } from './form/send_form_sheets';
import type { SendPrivatePayHost } from './form/send_private_pay';
import { showSendPrerequisiteSheet } from './review/show_send_prerequisite_sheet';
import { sendBlocToken } from './send_bloc';
import { SendEditRequested, type SendEvent, SendPaymentRequestScanned, SendStarted } from './send_event';
import { SendView, SyncGate } from './send_view';

export { initSendDependencies as register } from '../injection_container';

interface SendPageProps extends Partial<RouteMatch> {
  /** Left out: nobody is paid on other chains. */
  readonly privatePay?: SendPrivatePayHost;
}

/** Pays from the open wallet. */
export default function SendPage({ privatePay }: SendPageProps) {
  // This runs outside the session scope, so the target is also dropped when no wallet was open and
  // the form never mounted.
  useForgottenTarget();
  return (
    <ActiveSessionScope
      builder={(walletId) => <Send walletId={walletId} privatePay={privatePay} />}
      noWalletBuilder={() => <NoWalletSelectedView />}
    />
  );
}

interface SendProps extends Pick<SendPageProps, 'privatePay'> {
  readonly walletId: string;
}

function Send({ walletId, privatePay }: SendProps) {
  const router = useRouter();
  const route = useRoute();
  const send = useBloc(
    () => sl.get(sendBlocToken, walletId),
    (send) => send.add(new SendStarted()),
  );
  const current = useBlocState(send, (state) => state);
  const failure = useToldFailure(current.failure);
  // The view gets the failure that useToldFailure returns in place of the bloc's own. The memo
  // keeps the same state object across renders until one of the two changes.
  const state = useMemo(() => current.copyWith({ failure }), [current, failure]);
  const { balances, coin, shouldGateOnSync, status } = state;
  // The capital letter is needed: JSX would read a lowercase name as an HTML tag instead of this
  // component.
  const PrivatePay = offersPrivatePay(coin) ? privatePay : undefined;
  const hasPrivatePay = PrivatePay !== undefined;
  // The actions depend on neither the state nor the failure, so they keep their identity while the
  // user types.
  const actions = useMemo(
    () => ({
      add: (event: SendEvent) => send.add(event),
      scan: () => router.pushPage<ScanResult>('scanAddress', () => scanPage(hasPrivatePay), slideUpStyle),
      sheets: sendFormSheets(router, send),
    }),
    [router, send, hasPrivatePay],
  );
  // Without a page to go back to, the view gets no leave action at all.
  const onLeave = route.canPop ? () => route.close() : undefined;

  // Both checks compare with the state before, so the sheet and the sound follow the transition
  // itself. Later changes during the same prompt or success don't repeat them.
  useBlocListener(send, (now, before) => {
    if (now.prerequisitePrompt && !before.prerequisitePrompt) {
      void showSendPrerequisiteSheet(router, send);
    }
    if (now.status === 'success' && before.status !== 'success') {
      void sl.get(soundServiceToken).playSent();
    }
  });
  // A system back leads from the review to the form. Nothing leads away from a payment that is on its way.
  usePopScope(status !== 'review' && status !== 'submitting', () => send.add(new SendEditRequested()));

  // Both branches below spread the same props, so the view differs only in the private pay data it
  // receives.
  const screen = { state, ...actions, onLeave };
  return PrivatePay ? (
    <PrivatePay
      walletId={walletId}
      balances={balances}
      buildSyncGate={
        shouldGateOnSync ? (title) => <SyncGate state={state} title={title} onLeave={onLeave} /> : null
      }
      scan={actions.scan}
      onOrdinaryRequest={(request) => send.add(new SendPaymentRequestScanned({ request }))}
      onLeave={onLeave}
    >
      {(privatePay) => <SendView {...screen} privatePay={privatePay} />}
    </PrivatePay>
  ) : (
    <SendView {...screen} />
  );
}

/** What was scanned for a payment that nobody went on with must not turn up in the next one. */
function useForgottenTarget(): void {
  // The other kinds of effect also end while the page is hidden by another, which may choose whom to pay.
  useInsertionEffect(() => () => void sl.get(pendingSendTargetToken).take(), []);
}

/**
 * The hint follows the same condition that decides in Send whether the private pay host wraps the
 * view.
 */
const scanPage = (hasPrivatePay: boolean) => (
  <ScanAddressPage allowWalletConnect={false} privatePayHint={hasPrivatePay} />
);
