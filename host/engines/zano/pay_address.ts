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
 * that confirms it once more.
 */
export async function payAddress(dataFolder: string, payment: StrangersPayment): Promise<void> {
  const output = readPayment(payment);
  const ledger = new Ledger(createAppPaths(dataFolder).resolve(ledgerPath));
  await ledger.submit({
    inputs: [],
    outputs: [output],
    fee: ZanoProtocol.feeAtomic,
    comment: payment.comment,
  });
}
