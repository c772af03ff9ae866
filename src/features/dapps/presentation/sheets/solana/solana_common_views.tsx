/*
 * Gives the shared views for connecting and for signing a message their Solana texts and their key
 * prefix. Both wrappers hand on their props as they come and share one object, made when the
 * module loads, so it stays the same from render to render.
 */
import { SolanaDappMessages } from '#/l10n/solana_dapp_messages';
import type { DappConnectRequest, DappMessageRequest } from '../../../frame/provider_requests';
import { DappConnectView } from '../dapp_connect_view';
import { DappSignView } from '../dapp_sign_view';
import type { ProviderSheets } from '../provider_sheets';
import type { RequestViewProps } from '../request_view_props';

const sheets: ProviderSheets = {
  network: SolanaDappMessages.network,
  keyPrefix: 'solana',
  connectBody: SolanaDappMessages.xBrowserSolanaConnectBody,
  signBody: SolanaDappMessages.xBrowserSolanaSignBody,
};

export function SolanaConnectView(props: RequestViewProps<DappConnectRequest>) {
  return <DappConnectView {...props} sheets={sheets} />;
}

export function SolanaSignView(props: RequestViewProps<DappMessageRequest>) {
  return <DappSignView {...props} sheets={sheets} />;
}
