/*
 * Binds the general sheets for connecting and for adding a token to Ethereum. As ethSheets comes
 * after the spread props, a caller can't replace it by accident.
 */
import type { DappConnectRequest, DappTokenRequest } from '../../../frame/provider_requests';
import { DappConnectView } from '../dapp_connect_view';
import { DappTokenView } from '../dapp_token_view';
import type { RequestViewProps } from '../request_view_props';
import { ethSheets } from './eth_sheets';

export function EthConnectView(props: RequestViewProps<DappConnectRequest>) {
  return <DappConnectView {...props} sheets={ethSheets} />;
}

export function EthTokenView(props: RequestViewProps<DappTokenRequest>) {
  return <DappTokenView {...props} sheets={ethSheets} />;
}
