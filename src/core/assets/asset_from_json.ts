import { FormatException } from '#/toolkit/format_exception';
import { Asset } from './asset';

/** Reads what `Asset.toJSON` wrote. Throws a `FormatException` for anything else. */
export function assetFromJson(json: unknown): Asset {
  const record: Readonly<Record<string, unknown>> = Object(json);
  const id = text(record, 'id');
  return new Asset({
    id,
    ticker: text(record, 'ticker'),
    name: text(record, 'name'),
    decimals: integer(record, 'decimals'),
    chain: textOrNone(record, 'chain') ?? chainOf(id),
    network: textOrNone(record, 'network'),
    contract: textOrNone(record, 'contract'),
  });
}

/** For old records, which name no chain. */
function chainOf(id: string): string {
  return id === 'monero:native' ? 'monero' : 'zano';
}

function textOrNone(record: Readonly<Record<string, unknown>>, key: string): string | null {
  return (record[key] ?? null) === null ? null : text(record, key);
}

function text(record: Readonly<Record<string, unknown>>, key: string): string {
  const value = record[key];
  if (typeof value !== 'string') {
    throw new FormatException(`An asset's "${key}" is not a text`);
  }
  return value;
}

function integer(record: Readonly<Record<string, unknown>>, key: string): number {
  const value = record[key];
  if (typeof value !== 'number' || !Number.isInteger(value)) {
    throw new FormatException(`An asset's "${key}" is not an integer`);
  }
  return value;
}
