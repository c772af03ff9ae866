import { decimalToAtomic } from '#/core/money/decimal_to_atomic';
import { createAppPaths } from '../../storage/app_paths';
import { EngineRefusal } from './engine_refusal';
import { Ledger, unlockConfirmations } from './ledger';
import { ledgerPath } from './ledger_path';
import { spendKeyIn } from './practice_address';
import { practiceAssetByTicker } from './practice_assets';

/** Makes practice coins out of nothing. They can be spent at once. */
export async function fundAddress(
  dataFolder: string,
  address: string,
  amountText: string,
  ticker: string,
): Promise<void> {
  if (!spendKeyIn(address)) {
    throw new EngineRefusal(`"${address}" is not the address of a practice wallet`);
  }
  const asset = practiceAssetByTicker(ticker);
  if (!asset) {
    throw new EngineRefusal(`there is no asset "${ticker}"`);
  }
  const amount = decimalToAtomic(amountText, asset.decimals);
  if (!amount || amount >= 2n ** 63n) {
    throw new EngineRefusal(`"${amountText}" is not an amount of ${asset.ticker}`);
  }
  const ledger = new Ledger(createAppPaths(dataFolder).resolve(ledgerPath));
  const output = { owner: address, assetId: asset.id, amount };
  await ledger.submit({ inputs: [], outputs: [output] }, unlockConfirmations);
}
