/*
 * Opens the scan page and sorts what comes back. A pairing goes on to the dapp connection, an
 * address is left in the pending send target, and anything else ends without effect. Opening the
 * send page is up to the caller, who does so on `true`.
 */
import type { ScanResult } from '#/core/payment_links/scan_result';
import { offersPrivatePay } from '#/core/private_pay/offers_private_pay';
import { pendingSendTargetToken } from '#/core/session/pending_send_target';
import { walletSessionManagerToken } from '#/core/session/wallet_session_manager';
import { walletConnectAvailable } from '#/core/wallet_connect/wallet_connect_available';
import { late } from '#/toolkit/late';
import { sl } from '#/toolkit/locator';
import { slideUpStyle } from '#/toolkit/navigation/page_style';
import type { Router } from '#/toolkit/navigation/router';

const connectDapp = late(() => import('#/features/browser/links/connect_scanned_dapp'));

/**
 * Lets the user scan whom to pay and keeps that for the send screen, if it `isWanted` then. Gives whether there is
 * anybody.
 */
export async function scanRecipient(router: Router, isWanted: () => boolean): Promise<boolean> {
  const hasPrivatePay = offersPrivatePay(sl.get(walletSessionManagerToken).wallet?.coin ?? null);
  const result = await router.pushPage<ScanResult>(
    'scanAddress',
    async () => {
      const { ScanAddressPage } = await import('#/features/scanner/presentation/scan_address_page');
      return <ScanAddressPage allowWalletConnect={walletConnectAvailable()} privatePayHint={hasPrivatePay} />;
    },
    slideUpStyle,
  );
  // Comes before the address, so a result with a pairing sets no send target even if it has an
  // address too.
  if (result?.pairing) {
    await connectDapp(result.pairing);
    return false;
  }
  // `isWanted` is asked after the scan and not before it, because the home may close while the
  // scan page is open. Then no target is left behind for a later send.
  if (!result?.address || !isWanted()) {
    return false;
  }
  const { address, amount, assetId, assetTicker, atomicAmount, chainId, coin, memo, references } = result;
  const details = { amount, assetId, assetTicker, atomicAmount, chainId, memo, references };
  sl.get(pendingSendTargetToken).set(address, coin, details);
  return true;
}
