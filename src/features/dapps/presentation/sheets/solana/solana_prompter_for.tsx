/*
 * Connects Solana requests with what the person sees. The methods that ask open a sheet on the
 * given router and return its promise: true is a yes, false or null is none. The tabs go along
 * with each request, because a sheet closes itself once its tab is no longer shown.
 */
import { AccountDappMessages } from '#/l10n/account_dapp_messages';
import { DappMessages } from '#/l10n/dapp_messages';
import { SolanaDappMessages } from '#/l10n/solana_dapp_messages';
import type { Router } from '#/toolkit/navigation/router';
import type { ShownTabs } from '../../../frame/dapp_chain';
import type { SolanaPrompter } from '../../../solana/solana_requests';
import { showDappNotice } from '../show_dapp_notice';
import { showDappSheet } from '../show_dapp_sheet';
import { SolanaConnectView, SolanaSignView } from './solana_common_views';
import { SolanaRefusalView } from './solana_refusal_view';
import { SolanaSignInView } from './solana_sign_in_view';
import { SolanaTransactionView } from './solana_transaction_view';

/** Shows above the browser's page what its tabs ask for. */
export function solanaPrompterFor(router: Router, tabs: ShownTabs): SolanaPrompter {
  return {
    isShown: (tabId) => tabs.isShown(tabId),
    // A notice has no request and no tab to follow, and nothing comes back from it. Its keys
    // become "solana_notice" and "solana_notice_ok".
    tell: (title, message) => showDappNotice(router, { title, message, keyPrefix: 'solana' }),
    askToConnect: (request) =>
      showDappSheet(router, DappMessages.connectTitle, {
        tabs,
        request,
        View: SolanaConnectView,
      }),
    askToSignMessage: (request) =>
      showDappSheet(router, AccountDappMessages.signTitle, {
        tabs,
        request,
        View: SolanaSignView,
      }),
    askToSignIn: (request) =>
      showDappSheet(router, AccountDappMessages.signInTitle, { tabs, request, View: SolanaSignInView }),
    askForTransactions: (request) =>
      showDappSheet(router, SolanaDappMessages.xBrowserSolanaTxTitle(request.reviews.length), {
        tabs,
        request,
        View: SolanaTransactionView,
      }),
    // This one can't end in a yes: the button of SolanaRefusalView answers false, and closing it
    // otherwise gives null.
    showRefusal: (request) =>
      showDappSheet(router, SolanaDappMessages.refusedTitle, { tabs, request, View: SolanaRefusalView }),
  };
}
