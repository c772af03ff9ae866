/*
 * Shows MoonPay's web page for one order and connects it to the app around it. The route's session
 * goes into a MoonPayWidget, whose state decides what MoonPayView draws: the page, a popup over
 * it, or a sign of loading or failure. What the user does goes back to the widget as method calls.
 * For dialogs, links and closing the route, the widget calls the functions that useScreen gives
 * it. The route is meant to close through finish, so that whoever opened it gets a result or null.
 */
import { connectivityMonitorToken } from '#/core/network/connectivity_monitor';
import { openLink } from '#/core/sharing/open_link';
import { errorType } from '#/core/utils/error_type';
import { AppLogger } from '#/core/utils/logger';
import { showPageList } from '#/features/browser/presentation/sheets/show_page_list';
import { showPageDialog } from '#/features/browser/presentation/view/show_page_dialog';
import { RampMessages } from '#/l10n/ramp_messages';
import { deviceToken } from '#/platform/device';
import { sl } from '#/toolkit/locator';
import type { RouteMatch } from '#/toolkit/navigation/route_definition';
import { usePopScope } from '#/toolkit/navigation/use_pop_scope';
import { useRoute } from '#/toolkit/navigation/use_route';
import { useRouter } from '#/toolkit/navigation/use_router';
import { useSnackBar } from '#/toolkit/overlays/use_snack_bar';
import { useBloc } from '#/toolkit/use_bloc';
import { useBlocState } from '#/toolkit/use_bloc_state';
import { useListenable } from '#/toolkit/use_listenable';
import type { RampReturn } from '../domain/ramp_return';
import { RampSession } from '../domain/ramp_session';
import { MoonPayView } from './moon_pay_view';
import { type MoonPayScreen, MoonPayWidget } from './moon_pay_widget';
import { showCameraBlocked } from './show_camera_blocked';
import { WebViewFrame } from './web_view_frame';

/** MoonPay's own page for an order. `extra` is its `RampSession`; the route closes with a `RampReturn`, or without one. */
export default function MoonPayWidgetPage({ extra }: RouteMatch) {
  // The type of `extra` is settled only at run time. The check sits in a component of its own, so
  // that the hooks below run only with a real order.
  if (!(extra instanceof RampSession)) {
    throw new Error('MoonPay: there is no order to open its page for.');
  }
  return <MoonPayOrderPage session={extra} />;
}

function MoonPayOrderPage({ session }: { readonly session: RampSession }) {
  const { webViews, camera, lifecycle } = sl.get(deviceToken);
  const screen = useScreen();
  const widget = useBloc(
    () => new MoonPayWidget({ session, webViews, camera, lifecycle, screen }),
    (widget) => widget.start(),
  );
  const { isLoading, hasFailed, needsBrowser, view, popup } = useBlocState(widget, (state) => state);
  // Without a connection the page is covered, and nobody would see where it goes back to.
  const isOffline = useListenable(sl.get(connectivityMonitorToken), ({ isOffline }) => isOffline);
  // False keeps the route from closing by itself on a step back. The widget decides instead: with
  // a history in the web page the step is taken there, and the route stays.
  usePopScope(false, () => (isOffline ? widget.finish(null) : widget.goBack()));

  // The main page and the popup are framed alike, and touches and keys in either are noted by the
  // same widget. Without a view there is no frame.
  const frame = (shown: typeof view) =>
    shown && <WebViewFrame view={shown} onTouch={() => widget.noteTouch()} />;
  return (
    <MoonPayView
      isLoading={isLoading}
      hasFailed={hasFailed}
      needsBrowser={needsBrowser}
      page={frame(view)}
      popup={popup && { ...popup, page: frame(popup.view) }}
      onClose={() => widget.finish(null)}
      onClosePopup={() => widget.closePopup()}
      onRetry={() => widget.retry()}
      onRetryPopup={() => popup?.view.reload()}
    />
  );
}

function useScreen(): MoonPayScreen {
  const router = useRouter();
  const route = useRoute<RampReturn>();
  const say = useSnackBar();
  // Callers don't wait for this, so it tells the user of a refused link itself.
  const openExternally = async (url: string) => {
    const isOpen = await openLink(url, (error) =>
      AppLogger.w(`MoonPay: could not open a ${url.split(':', 1)} link: ${errorType(error)}`),
    );
    if (!isOpen) {
      say(RampMessages.linkNotOpened);
    }
  };
  return {
    // Asked anew at each call. Offline the page is covered, so it doesn't count as on top even
    // when its route is.
    isOnTop: () => route.isTop && !sl.get(connectivityMonitorToken).isOffline,
    finish: (result) => route.close(result),
    // A window that the page has filled itself is no site.
    showDialog: (site, dialog) => showPageDialog(router, { site: site || RampMessages.thisPage, dialog }),
    showList: (list) => showPageList(router, list),
    openExternally: (url) => void openExternally(url),
    tellCameraBlocked: () => showCameraBlocked(router),
  };
}
