/*
 * Turns the requests of the companion bridge into what people see over the browser: a sheet for
 * access, a sheet for spending, and an alert for notices. Both sheets also receive `tabs`, and
 * their outcome goes back to whoever asked.
 */
import { AppAlert } from '#/design_system/alerts/app_alert';
import { showAppAlert } from '#/design_system/alerts/show_app_alert';
import { DappMessages } from '#/l10n/dapp_messages';
import type { Router } from '#/toolkit/navigation/router';
import type { CompanionPrompter } from '../domain/companion_prompts';
import type { ShownTabs } from '../frame/dapp_chain';
import { CompanionAccessView } from './sheets/companion_access_view';
import { CompanionSpendView } from './sheets/companion_spend_view';
import { showDappSheet } from './sheets/show_dapp_sheet';

/** Shows above the browser's page what its tabs ask for. */
export function companionPrompterFor(router: Router, tabs: ShownTabs): CompanionPrompter {
  return {
    isShown: (tabId) => tabs.isShown(tabId),
    askForAccess: (request) =>
      showDappSheet(router, DappMessages.connectTitle, { tabs, request, View: CompanionAccessView }),
    // The title follows the kind of spending, so a new kind needs its own entry in
    // `DappMessages.titles`.
    askToSpend: (request) =>
      showDappSheet(router, DappMessages.titles[request.spending.kind], {
        tabs,
        request,
        View: CompanionSpendView,
      }),
    tell(title, message) {
      // `as const` keeps `style` the literal 'preferred'; it would otherwise widen to a string.
      const action = { label: DappMessages.ok, style: 'preferred', viewKey: 'companion_notice_ok' } as const;
      // Not awaited: `tell` returns while the alert is still open.
      void showAppAlert(
        router,
        (route) => (
          <AppAlert
            title={title}
            message={message}
            viewKey="companion_notice"
            actions={[{ ...action, onPressed: () => route.close() }]}
          />
        ),
        // Whoever taps on the page meanwhile hasn't read it.
        { label: title, barrierDismissible: false },
      );
    },
  };
}
