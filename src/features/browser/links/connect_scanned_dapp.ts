import type { WcPairingUri } from '#/core/wallet_connect/wc_pairing_uri';
import { sl } from '#/toolkit/locator';
import { snackBarsToken } from '#/toolkit/overlays/snack_bars';
import { connectDapp } from './connect_dapp';

/** Connects the web app whose code was scanned. */
export default function connectScannedDapp(uri: WcPairingUri): Promise<void> {
  return connectDapp({ snackBars: sl.get(snackBarsToken) }, uri);
}
