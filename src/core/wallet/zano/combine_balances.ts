import { Asset } from '../../assets/asset';
import { AssetBalance } from '../../assets/asset_balance';
import { AssetRegistry } from '../../assets/asset_registry';
import { VerifiedAssets } from '../../assets/verified_assets';
import { isJsonObject, type JsonObject } from '../../utils/json_object';
import { JsonRecord } from '../../utils/json_record';
import { asBigInt, asInt, objectsOf } from '../engine/engine_value';

const whitelists = ['global_whitelist', 'local_whitelist', 'own_assets', 'assets'];

/**
 * Every asset that the wallet holds or lists, in the order in which they are shown: the dollar token, ZANO, the
 * whitelists, the rest.
 */
export function combineBalances(info: JsonObject, whitelistReply: JsonObject): Map<string, AssetBalance> {
  const listed = [VerifiedAssets.tdUsd, VerifiedAssets.zano, ...parseAssetWhitelist(whitelistReply)];
  const balances = listed.map((asset) => new AssetBalance({ asset, total: 0n, unlocked: 0n }));
  return new Map([...balances, ...parseWalletBalances(info)].map((balance) => [balance.asset.id, balance]));
}

/** The engine's list as it is, if there is one. */
export function balancesOf(info: JsonObject): unknown {
  return (isJsonObject(info.wi) ? info.wi.balances : null) ?? info.balances;
}

export function parseWalletBalances(info: JsonObject): AssetBalance[] {
  return objectsOf(balancesOf(info)).flatMap((entry) => {
    const description = isJsonObject(entry.asset_info) ? entry.asset_info : {};
    const id = textOf(description, 'asset_id');
    const total = asBigInt(entry.total);
    const unlocked = asBigInt(entry.unlocked ?? entry.unlocked_balance);
    return id ? [new AssetBalance({ asset: resolveAsset(id, description), total, unlocked })] : [];
  });
}

export function parseAssetWhitelist(reply: JsonObject): Asset[] {
  const assets = new Map<string, Asset>();
  for (const description of whitelists.flatMap((name) => objectsOf(reply[name]))) {
    const id = textOf(description, 'asset_id');
    if (id && !assets.has(id)) {
      assets.set(id, resolveAsset(id, description));
    }
  }
  return [...assets.values()];
}

/** As the app knows it; of others the engine's own description. The chain decides on the decimals. */
function resolveAsset(id: string, description: JsonObject): Asset {
  const decimals = asInt(description.decimal_point);
  const known = AssetRegistry.verifiedAsset(id);
  if (known) {
    const isScaled = decimals >= 1 && decimals !== known.decimals;
    return isScaled ? known.copyWith({ decimals, dustAtomic: 0n }) : known;
  }
  const ticker = textOf(description, 'ticker');
  return new Asset({ id, ticker, name: textOf(description, 'full_name') || ticker, decimals, chain: 'zano' });
}

/** Empty when there is none. Anything but a text is a `FormatException`. */
function textOf(description: JsonObject, name: string): string {
  return new JsonRecord(description).textOrNull(name) ?? '';
}
