/*
 * Builds the object through which Tron requests reach the screen. Each question pairs a title with
 * the view for its kind of request and returns what `showDappSheet` gives, while plain notices go
 * to `showDappNotice`. No state is kept here: the router and the tabs come from the caller and are
 * shared by all the sheets.
 */
import { AccountDappMessages } from '#/l10n/account_dapp_messages';
import { DappMessages } from '#/l10n/dapp_messages';
import type { Router } from '#/toolkit/navigation/router';
import type { ShownTabs } from '../../../frame/dapp_chain';
import type { TronPrompter } from '../../../tron/tron_requests';
import { showDappNotice } from '../show_dapp_notice';
import { showDappSheet } from '../show_dapp_sheet';
import { TronConnectView, TronSignView, TronTokenView } from './tron_common_views';
import { tronTransactionTitles } from './tron_transaction_titles';
import { TronTransactionView } from './tron_transaction_view';

/** Shows above the browser's page what its tabs ask for. */
export function tronPrompterFor(router: Router, tabs: ShownTabs): TronPrompter {
  return {
    isShown: (tabId) => tabs.isShown(tabId),
    askToConnect: (request) =>
      showDappSheet(router, DappMessages.connectTitle, { tabs, request, View: TronConnectView }),
    askToSignMessage: (request) =>
      showDappSheet(router, AccountDappMessages.signTitle, { tabs, request, View: TronSignView }),
    askToSignTransaction: (request) => {
      // `TronTransactionView` reads the same table for its heading, so the sheet's title and the
      // heading agree.
      const title = tronTransactionTitles[request.intent.kind];
      return showDappSheet(router, title, { tabs, request, View: TronTransactionView });
    },
    askToAddToken: (request) =>
      showDappSheet(router, AccountDappMessages.addTokenTitle, { tabs, request, View: TronTokenView }),
    tell: (title, message) => showDappNotice(router, { title, message, keyPrefix: 'tron' }),
  };
}
