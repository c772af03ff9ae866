import { ZanoProtocol } from '#/core/money/coin_protocol';
import { createAppPaths } from '../../storage/app_paths';
import { Ledger } from './ledger';
import { ledgerPath } from './ledger_path';
import { type PaymentOrder, readPayment } from './read_payment';

interface StrangersPayment extends PaymentOrder {
  readonly comment?: string;
}

/**
 * Pays as a stranger does, with coins made out of nothing: the payment waits for the next block, and each block after
 * that confirms it once more. Gives the transaction's id.
 */
export async function payAddress(dataFolder: string, payment: StrangersPayment): Promise<string> {
  const request = readPayment(payment);
  const ledger = new Ledger(createAppPaths(dataFolder).resolve(ledgerPath));
  return ledger.submit({ ...request, fee: ZanoProtocol.feeAtomic, comment: payment.comment });
}
