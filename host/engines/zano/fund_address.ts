import { createAppPaths } from '../../storage/app_paths';
import { Ledger, unlockConfirmations } from './ledger';
import { ledgerPath } from './ledger_path';
import { readPayment } from './read_payment';

/** Makes practice coins out of nothing. They can be spent at once. Gives the transaction's id. */
export async function fundAddress(
  dataFolder: string,
  address: string,
  amount: string,
  ticker: string,
): Promise<string> {
  const payment = readPayment({ address, amount, ticker });
  const ledger = new Ledger(createAppPaths(dataFolder).resolve(ledgerPath));
  return ledger.submit(payment, unlockConfirmations);
}
