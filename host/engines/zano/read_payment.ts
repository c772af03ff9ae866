/*
 * Turns an address, a decimal amount and a ticker, all given as text, into a transaction request
 * with a single output. They are checked in the order address, ticker, amount, and the first that
 * fails refuses the order.
 */
import { readPracticeAddress } from '#/core/address/codecs/practice_zano_address';
import { decimalToAtomic } from '#/core/money/decimal_to_atomic';
import { EngineRefusal } from '../engine_refusal';
import { practiceAssetByTicker } from './practice_assets';
import type { TransactionRequest } from './transaction';

/** What a person gives to the practice command. */
export interface PaymentOrder {
  readonly address: string;
  /** In whole units. */
  readonly amount: string;
  readonly ticker: string;
}

/** With coins made out of nothing. */
export function readPayment({ address, amount: text, ticker }: PaymentOrder): TransactionRequest {
  const payee = readPracticeAddress(address);
  if (!payee) {
    throw new EngineRefusal(`"${address}" is not the address of a practice wallet`);
  }
  const asset = practiceAssetByTicker(ticker);
  if (!asset) {
    throw new EngineRefusal(`there is no asset "${ticker}"`);
  }
  // Needs the asset first, because its decimals set the scale: with 12 of them, "1.5" becomes
  // 1500000000000.
  const amount = decimalToAtomic(text, asset.decimals);
  // 0n is falsy, so a payment of nothing is refused here too.
  if (!amount || amount >= 2n ** 63n) {
    throw new EngineRefusal(`"${text}" is not an amount of ${asset.ticker}`);
  }
  const output = { owner: payee.address, assetId: asset.id, amount };
  return { inputs: [], outputs: [output], paymentId: payee.paymentId };
}
