/*
 * Brings requests of the Zano companion onto the screen. Access and spending each get a title and
 * a view, and the caller gets back what `showDappSheet` returns, while `tell` shows a notice.
 */
import { DappMessages } from '#/l10n/dapp_messages';
import type { Router } from '#/toolkit/navigation/router';
import type { ShownTabs } from '../../../frame/dapp_chain';
import type { CompanionPrompter } from '../../../zano/companion_prompts';
import { showDappNotice } from '../show_dapp_notice';
import { showDappSheet } from '../show_dapp_sheet';
import { CompanionAccessView } from './companion_access_view';
import { CompanionSpendView } from './companion_spend_view';

/** Shows above the browser's page what its tabs ask for. */
export function companionPrompterFor(router: Router, tabs: ShownTabs): CompanionPrompter {
  return {
    isShown: (tabId) => tabs.isShown(tabId),
    askForAccess: (request) =>
      showDappSheet(router, DappMessages.connectTitle, { tabs, request, View: CompanionAccessView }),
    // The title follows the kind of spending and comes from the table that `CompanionSpendView`
    // reads too.
    askToSpend: (request) =>
      showDappSheet(router, DappMessages.titles[request.spending.kind], {
        tabs,
        request,
        View: CompanionSpendView,
      }),
    tell: (title, message) => showDappNotice(router, { title, message, keyPrefix: 'companion' }),
  };
}
