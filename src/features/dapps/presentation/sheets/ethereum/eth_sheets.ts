import { BrowserMessages } from '#/l10n/browser_messages';
import type { ProviderSheets } from '../provider_sheets';

export const ethSheets: ProviderSheets = {
  network: 'Ethereum',
  keyPrefix: 'eth',
  connectBody: BrowserMessages.xBrowserEthConnectBody,
  signBody: BrowserMessages.xBrowserEthSignBody,
};
