import { JsonRecord } from '../utils/json_record';
import { Asset } from './asset';

/** Reads what `Asset.toJSON` wrote. Throws a `FormatException` for anything else. */
export function assetFromJson(json: unknown): Asset {
  const record = new JsonRecord(json);
  const id = record.text('id');
  return new Asset({
    id,
    ticker: record.text('ticker'),
    name: record.text('name'),
    decimals: record.integer('decimals'),
    chain: record.textOrNull('chain') ?? chainOf(id),
    network: record.textOrNull('network'),
    contract: record.textOrNull('contract'),
  });
}

/** For old records, which name no chain. */
function chainOf(id: string): string {
  return id === 'monero:native' ? 'monero' : 'zano';
}
