/*
 * Sorts scanned text: what WcPairingUri.parse recognises becomes a pairing or a problem, and
 * anything else goes to the payment parser.
 */
import { WcPairingUri, WcPairingUriInvalid } from '../wallet_connect/wc_pairing_uri';
import { parsePaymentRequest } from './parse_payment_request';
import { PaymentRequest, type PaymentRequestProblem } from './payment_request';
import { ScanResult } from './scan_result';

/** Reads an address, a payment request or a WalletConnect code. Never throws. */
export function parseScannedText(text: string, allowWalletConnect: boolean): ScanResult {
  const code = WcPairingUri.parse(text);
  if (!code) {
    return resultOf(parsePaymentRequest(text));
  }
  // Comes before the validity check, so an outdated code too gives "walletConnect" where pairing
  // isn't allowed.
  if (!allowWalletConnect) {
    return refused('walletConnect');
  }
  if (code instanceof WcPairingUriInvalid) {
    return refused(code.problem === 'outdatedVersion' ? 'walletConnectOutdated' : 'walletConnectMalformed');
  }
  return resultOf(PaymentRequest.empty).copyWith({ pairing: code.uri });
}

function refused(problem: PaymentRequestProblem): ScanResult {
  return resultOf(PaymentRequest.empty.copyWith({ problem }));
}

function resultOf(request: PaymentRequest): ScanResult {
  // Takes `action` out of the copied fields; `pairing` stays null unless the caller sets it.
  const { action: _, ...fields } = request;
  return new ScanResult({ ...fields, pairing: null });
}
