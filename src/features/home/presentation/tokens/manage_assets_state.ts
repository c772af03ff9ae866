/*
 * Describes the asset list at one moment, as a value that is replaced and not changed. The list
 * stays whole while the user searches, and the filtered one is worked out from the query at each
 * read.
 */
import type { AssetBalance } from '#/core/assets/asset_balance';
import { Value } from '#/toolkit/value';

export type ManageAssetsStatus = 'initial' | 'loading' | 'loaded' | 'error';

export class ManageAssetsState extends Value<{
  readonly status: ManageAssetsStatus;
  /** In the order of the list. */
  readonly assets: readonly AssetBalance[];
  /** What the home shows. */
  readonly enabledAssetIds: ReadonlySet<string>;
  /** As it was typed. */
  readonly query: string;
}> {
  static readonly initial = new ManageAssetsState({
    status: 'initial',
    assets: [],
    enabledAssetIds: new Set(),
    query: '',
  });

  get filteredAssets(): readonly AssetBalance[] {
    const query = this.query.trim().toLowerCase();
    const matches = (text: string) => text.toLowerCase().includes(query);
    // The query " EUR " becomes "eur" and finds "Euro" by name or ticker. Spaces alone give the
    // whole list.
    return query === ''
      ? this.assets
      : this.assets.filter(({ asset }) => matches(asset.name) || matches(asset.ticker));
  }

  isEnabled(assetId: string): boolean {
    return this.enabledAssetIds.has(assetId);
  }
}
