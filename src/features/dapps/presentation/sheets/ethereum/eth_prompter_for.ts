/*
 * Connects Ethereum requests to the sheets that ask the user about them. Each asking method opens
 * the view for its request through showDappSheet and returns what that gives, so the answer
 * travels back to whoever asked. The tabs go along with each request, and isShown asks them anew
 * on each call.
 */
import { AccountDappMessages } from '#/l10n/account_dapp_messages';
import { DappMessages } from '#/l10n/dapp_messages';
import type { Router } from '#/toolkit/navigation/router';
import type { EthPrompter } from '../../../ethereum/eth_requests';
import type { ShownTabs } from '../../../frame/dapp_chain';
import { showDappNotice } from '../show_dapp_notice';
import { showDappSheet } from '../show_dapp_sheet';
import { EthConnectView, EthTokenView } from './eth_common_views';
import { ethSignTitle } from './eth_sign_title';
import { EthSignView } from './eth_sign_view';
import { ethTransactionTitles } from './eth_transaction_titles';
import { EthTransactionView } from './eth_transaction_view';

/** Shows above the browser's page what its tabs ask for. */
export function ethPrompterFor(router: Router, tabs: ShownTabs): EthPrompter {
  return {
    isShown: (tabId) => tabs.isShown(tabId),
    askToConnect: (request) =>
      showDappSheet(router, DappMessages.connectTitle, { tabs, request, View: EthConnectView }),
    askToSign: (request) =>
      showDappSheet(router, ethSignTitle(request.subject), { tabs, request, View: EthSignView }),
    askToSend: (request) => {
      // The title follows the kind of intent, so ethTransactionTitles needs an entry for each kind
      // that EthIntentRows can show.
      const title = ethTransactionTitles[request.transaction.intent.kind];
      return showDappSheet(router, title, { tabs, request, View: EthTransactionView });
    },
    askToAddToken: (request) =>
      showDappSheet(router, AccountDappMessages.addTokenTitle, { tabs, request, View: EthTokenView }),
    // A notice has no request to answer, so it takes neither tabs nor a view.
    tell: (title, message) => showDappNotice(router, { title, message, keyPrefix: 'eth' }),
  };
}
