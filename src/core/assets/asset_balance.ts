import { Value } from '#/toolkit/value';
import type { Asset } from './asset';

/** Amounts are in atomic units; `unlocked` is the part of `total` that can be spent now. */
export class AssetBalance extends Value<{ asset: Asset; total: bigint; unlocked: bigint }> {
  override toString(): string {
    return `AssetBalance(${this.asset.ticker}, total: ${this.total}, unlocked: ${this.unlocked})`;
  }
}
