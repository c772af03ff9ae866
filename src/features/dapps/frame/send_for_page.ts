import { failureOf } from '#/core/error/failure_of';
import { TransactionFailure } from '#/core/error/transaction_errors';
import type { Payment } from '#/core/payments/payment';
import { toldFailure } from '#/core/session/told_failure';
import { DappMessages } from '#/l10n/dapp_messages';
import { walletErrorOf } from './ask_wallet';
import { EthRpcError } from './eth_rpc_error';

interface SendForPageOptions {
  /** What the transaction is called as soon as it can have left. Empty while nobody knows. */
  readonly txId: () => string;
  /** A page may say of a payment what it likes; the person hears it from the wallet too. */
  readonly tell: (message: string, title: string) => void;
  /** Only when it surely has left. */
  readonly onSent: () => void;
  /** What the page reads of a refusal. */
  readonly errorOf?: typeof walletErrorOf;
}

/**
 * Sends what was built and approved, and gives the transaction's id, which pages follow. They get it also when nobody has
 * answered the payment: whoever reads that it failed pays again.
 */
export async function sendForPage(
  payment: Payment,
  { onSent, tell, txId, errorOf = walletErrorOf }: SendForPageOptions,
): Promise<string> {
  const outcome = await payment.send();
  if (outcome.kind === 'sent') {
    onSent();
    return outcome.txId;
  }
  if (outcome.kind === 'refused') {
    const { error } = outcome;
    const failure = failureOf(error, TransactionFailure, 'A payment for a web app');
    tell(toldFailure(failure).localizedMessage(), DappMessages.notSent);
    throw errorOf(error);
  }
  if (payment.isUnsent) {
    throw EthRpcError.walletChanged();
  }
  const id = (outcome.kind === 'unclear' && outcome.error.txId) || txId();
  if (outcome.kind === 'unclear') {
    tell(outcome.error.toFailure().localizedMessage(), DappMessages.noClearAnswer);
  }
  if (id === '') {
    throw new EthRpcError(
      -32000,
      'The payment may have left. Check the activity of the wallet before you pay again.',
    );
  }
  return id;
}
