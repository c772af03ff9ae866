/*
 * Reads the wallet info, then the asset whitelists, and combines the two into balances. The raw
 * balances go to the log in two forms, amounts and remaining members, each value with its type.
 */
import type { AssetBalance } from '../../assets/asset_balance';
import { isJsonObject, type JsonObject } from '../../utils/json_object';
import { AppLogger } from '../../utils/logger';
import { balancesOf, combineBalances } from './combine_balances';
import type { WalletWorker } from './wallet_worker';

export async function readBalances(worker: WalletWorker): Promise<ReadonlyMap<string, AssetBalance>> {
  const info = await worker.getWalletInfo();
  const whitelists = await worker.invokeRead('assets_whitelist_get');
  const balances = balancesOf(info);
  // Logged before combining, so the raw values are on record even if that throws.
  AppLogger.d(`Zano raw balances: ${describe(balances, describeAmounts)}`);
  AppLogger.d(`Zano raw balance entries: ${describe(balances, describeMembers)}`);
  return combineBalances(info, whitelists);
}

function describe(balances: unknown, describeEntry: (entry: JsonObject) => string): string {
  if (!Array.isArray(balances)) {
    return `no balances array (got ${kindOf(balances)})`;
  }
  // Entries that aren't objects are dropped, so a list of nothing else reads as empty too.
  return balances.filter(isJsonObject).map(describeEntry).join('; ') || 'empty balances array';
}

function describeAmounts({ asset_info: info, total, unlocked, unlocked_balance }: JsonObject): string {
  const { ticker, asset_id: id } = isJsonObject(info) ? info : {};
  // A zero in `unlocked` is kept; only null or a missing value falls through.
  const amounts = `total=${describeValue(total)} unlocked=${describeValue(unlocked ?? unlocked_balance)}`;
  return `${ticker} ${String(id).slice(0, 8)} ${amounts}`;
}

function describeMembers({ asset_info: _, ...members }: JsonObject): string {
  return Object.entries(members)
    .map(([name, value]) => `${name}=${describeValue(value)}`)
    .join(' ');
}

function describeValue(value: unknown): string {
  // The type tells apart what prints alike, such as 5 as a number, a bigint or a text.
  return `${value} (${kindOf(value)})`;
}

/**
 * `typeof null` would say "object".
 */
function kindOf(value: unknown): string {
  return value === null ? 'null' : typeof value;
}
