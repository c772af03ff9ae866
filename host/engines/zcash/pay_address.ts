import { decimalToAtomic } from '#/core/money/decimal_to_atomic';
import { createAppPaths } from '../../storage/app_paths';
import { EngineRefusal } from '../engine_refusal';
import { Ledger } from './ledger';
import { ledgerPath } from './ledger_path';
import { outputFor } from './output_for';

export interface StrangersPayment {
  readonly address: string;
  /** In ZEC. */
  readonly amount: string;
  /** Default: none. */
  readonly memo?: string;
  /** Pays a unified address into the pool that Ironwood took the place of. */
  readonly intoOrchard?: boolean;
}

/** Pays as a stranger does, with coins made out of nothing: the payment waits for the next block. Gives its id. */
export async function payAddress(dataFolder: string, payment: StrangersPayment): Promise<string> {
  const { txId } = await pay(dataFolder, payment);
  return txId;
}

/** The same, and the next block comes at once: the coins can be spent as soon as the wallet has scanned it. */
export async function fundAddress(dataFolder: string, payment: StrangersPayment): Promise<string> {
  const { ledger, txId } = await pay(dataFolder, payment);
  await ledger.mine();
  return txId;
}

async function pay(
  dataFolder: string,
  { address, amount: text, intoOrchard = false, memo = '' }: StrangersPayment,
) {
  const amount = decimalToAtomic(text, 8);
  if (!amount || amount >= 2n ** 63n) {
    throw new EngineRefusal(`"${text}" is not an amount of ZEC.`);
  }
  const output = outputFor({ address, amount, memo }, intoOrchard ? 2 : 3);
  if (intoOrchard && output.pool !== 2) {
    throw new EngineRefusal('Only a unified address has a part in Orchard.');
  }
  const ledger = new Ledger(createAppPaths(dataFolder).resolve(ledgerPath));
  return { ledger, txId: await ledger.submit({ inputs: [], outputs: [output] }) };
}
