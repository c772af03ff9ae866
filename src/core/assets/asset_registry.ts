import { equals } from '#/toolkit/equality';
import type { AppPreferences } from '../preferences/stored_keys';
import type { ProfileBound } from '../profile_bound/profile_bound';
import { boundServiceToken } from '../profile_bound/profile_manifest';
import { AppLogger } from '../utils/logger';
import { type Asset, areDecimals } from './asset';
import { readStoredAssets } from './read_stored_assets';
import { verifiedAssets } from './verified_assets';

const metadataKey = 'asset_metadata';

/**
 * Tickers, names and decimals of all assets that a wallet of the profile ever reported, so that an asset can be named
 * when the wallet that knew it is closed.
 */
export class AssetRegistry implements ProfileBound {
  readonly #preferences: AppPreferences;
  #assets = new Map<string, Asset>();

  constructor(preferences: AppPreferences) {
    this.#preferences = preferences;
    this.#load();
  }

  /** The asset as the app knows it from the start, whatever wallets say. */
  static verifiedAsset(id: string): Asset | null {
    return verifiedAssets.find((asset) => asset.id === id) ?? null;
  }

  async resetForProfile(): Promise<void> {
    this.#load();
  }

  lookup(id: string): Asset | null {
    return this.#assets.get(id) ?? null;
  }

  /** Takes over what is new. Nobody waits for the write. */
  learn(assets: readonly Asset[]): void {
    let isChanged = false;
    for (const asset of assets.filter(isWorthLearning)) {
      const known = this.#assets.get(asset.id);
      if ((asset.decimals >= 1 || !known) && !equals(asset, known)) {
        this.#assets.set(asset.id, asset);
        isChanged = true;
      }
    }
    if (isChanged) {
      void this.#store();
    }
  }

  #load(): void {
    const { assets } = readStoredAssets(
      this.#preferences.getString(metadataKey),
      'AssetRegistry: unreadable stored metadata',
    );
    this.#assets = new Map(
      [...verifiedAssets, ...assets.filter(isWorthLearning)].map((asset) => [asset.id, asset]),
    );
  }

  async #store(): Promise<void> {
    try {
      await this.#preferences.setString(metadataKey, JSON.stringify([...this.#assets.values()]));
    } catch (error) {
      AppLogger.w(`AssetRegistry: could not store metadata: ${error}`);
    }
  }
}

/** What the app knows from the start it knows better than any wallet, contract or backup. */
function isWorthLearning({ decimals, id, ticker }: Asset): boolean {
  return id !== '' && ticker !== '' && areDecimals(decimals) && !AssetRegistry.verifiedAsset(id);
}

export const assetRegistryToken = boundServiceToken<AssetRegistry>('AssetRegistry');
