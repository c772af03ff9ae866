/*
 * Binds the general connect, sign and token views to Tron. Each wrapper passes its props on
 * unchanged and adds one shared constant with the network name, the key prefix and the body texts.
 */
import { TronDappMessages } from '#/l10n/tron_dapp_messages';
import type {
  DappConnectRequest,
  DappMessageRequest,
  DappTokenRequest,
} from '../../../frame/provider_requests';
import { DappConnectView } from '../dapp_connect_view';
import { DappSignView } from '../dapp_sign_view';
import { DappTokenView } from '../dapp_token_view';
import type { ProviderSheets } from '../provider_sheets';
import type { RequestViewProps } from '../request_view_props';

const sheets: ProviderSheets = {
  network: TronDappMessages.network,
  keyPrefix: 'tron',
  connectBody: TronDappMessages.xBrowserTronConnectBody,
  signBody: TronDappMessages.xBrowserTronSignBody,
};

export function TronConnectView(props: RequestViewProps<DappConnectRequest>) {
  // `sheets` stands after the spread, so nothing in the props can replace it.
  return <DappConnectView {...props} sheets={sheets} />;
}

export function TronSignView(props: RequestViewProps<DappMessageRequest>) {
  return <DappSignView {...props} sheets={sheets} />;
}

export function TronTokenView(props: RequestViewProps<DappTokenRequest>) {
  return <DappTokenView {...props} sheets={sheets} />;
}
