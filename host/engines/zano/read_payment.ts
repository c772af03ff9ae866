import { spendKeyIn } from '#/core/address/codecs/practice_zano_address';
import { decimalToAtomic } from '#/core/money/decimal_to_atomic';
import { EngineRefusal } from '../engine_refusal';
import { practiceAssetByTicker } from './practice_assets';
import type { Output } from './transaction';

/** What a person gives to the practice command. */
export interface PaymentOrder {
  readonly address: string;
  /** In whole units. */
  readonly amount: string;
  readonly ticker: string;
}

export function readPayment({ address, amount: text, ticker }: PaymentOrder): Output {
  if (!spendKeyIn(address)) {
    throw new EngineRefusal(`"${address}" is not the address of a practice wallet`);
  }
  const asset = practiceAssetByTicker(ticker);
  if (!asset) {
    throw new EngineRefusal(`there is no asset "${ticker}"`);
  }
  const amount = decimalToAtomic(text, asset.decimals);
  if (!amount || amount >= 2n ** 63n) {
    throw new EngineRefusal(`"${text}" is not an amount of ${asset.ticker}`);
  }
  return { owner: address, assetId: asset.id, amount };
}
