/*
 * Looks up the assets that the practice ledger knows, which are the verified ones of the Zano
 * chain. By id an unknown asset is a refusal, by ticker it is null and left to the caller.
 */
import type { Asset } from '#/core/assets/asset';
import { VerifiedAssets, verifiedAssets } from '#/core/assets/verified_assets';
import { EngineRefusal } from '../engine_refusal';

const assets = verifiedAssets.filter(({ chain }) => chain === 'zano');

/** What every wallet lists without being told to. */
export const globalWhitelist: readonly string[] = [VerifiedAssets.tdUsd.id];

/** An empty id stands for ZANO. */
export function practiceAsset(id: string): Asset {
  const asset = id === '' ? VerifiedAssets.zano : assets.find((known) => known.id === id);
  if (!asset) {
    throw new EngineRefusal('there is no such asset on the practice ledger');
  }
  return asset;
}

export function practiceAssetByTicker(ticker: string): Asset | null {
  return assets.find((asset) => asset.ticker.toLowerCase() === ticker.toLowerCase()) ?? null;
}

/**
 * Gives the id back as it was asked for, so an empty one stays empty beside the name of ZANO.
 */
export function describeAsset(id: string) {
  const { ticker, name, decimals } = practiceAsset(id);
  return { asset_id: id, ticker, full_name: name, decimal_point: decimals };
}
