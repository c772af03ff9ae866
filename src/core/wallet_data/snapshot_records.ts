import { AssetBalance } from '../assets/asset_balance';
import { assetFromJson } from '../assets/asset_from_json';
import { JsonRecord } from '../utils/json_record';

export function balanceToJson({ asset, total, unlocked }: AssetBalance) {
  return { ...asset.toJSON(), total: `${total}`, unlocked: `${unlocked}` };
}

export function balanceFromJson(json: unknown): AssetBalance {
  const record = new JsonRecord(json);
  return new AssetBalance({
    asset: assetFromJson(json),
    total: record.amount('total'),
    unlocked: record.amount('unlocked'),
  });
}
