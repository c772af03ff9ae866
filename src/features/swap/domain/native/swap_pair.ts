import type { Asset } from '#/core/assets/asset';
import { VerifiedAssets } from '#/core/assets/verified_assets';
import { Value } from '#/toolkit/value';

/** Two assets on Zano: the wallet gives `from` and gets `to`. */
export class SwapPair extends Value<{ from: Asset; to: Asset }> {
  get involvesTdusd(): boolean {
    return [this.from.id, this.to.id].includes(VerifiedAssets.tdUsd.id);
  }
}
