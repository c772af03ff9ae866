/*
 * Turns the problem of a refused payment request into a text for the user. The Record type keeps
 * the table complete, so a new kind of problem doesn't compile until it has a message here. An
 * invalid memo and an invalid amount share the general text.
 */
import type { PaymentRequestProblem } from '#/core/payment_links/payment_request';
import { ScannerMessages } from '#/l10n/scanner_messages';

const messages: Record<PaymentRequestProblem, string> = {
  multipleRecipients: ScannerMessages.multipleRecipients,
  unsupportedRequirement: ScannerMessages.unsupportedRequirement,
  unknownNetwork: ScannerMessages.unknownNetwork,
  memoNotAllowed: ScannerMessages.memoNotAllowed,
  invalidMemo: ScannerMessages.malformed,
  invalidAmount: ScannerMessages.malformed,
  malformed: ScannerMessages.malformed,
  walletConnect: ScannerMessages.walletConnect,
  walletConnectOutdated: ScannerMessages.walletConnectOutdated,
  walletConnectMalformed: ScannerMessages.walletConnectMalformed,
};

/** Why a scanned or pasted text can't be used, in the user's words. */
export function scanRejectionMessage(problem: PaymentRequestProblem | null): string {
  // Null means that no particular problem was named.
  return problem ? messages[problem] : ScannerMessages.notAnAddress;
}
