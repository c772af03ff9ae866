/*
 * Collects the network name, key prefix and body texts that sheets for Ethereum requests use.
 */
import { AccountDappMessages } from '#/l10n/account_dapp_messages';
import type { ProviderSheets } from '../provider_sheets';

export const ethSheets: ProviderSheets = {
  network: 'Ethereum',
  keyPrefix: 'eth',
  connectBody: AccountDappMessages.xBrowserEthConnectBody,
  signBody: AccountDappMessages.xBrowserEthSignBody,
};
