import type { Asset } from '#/core/assets/asset';
import { nativeAsset } from '#/core/assets/native_asset';
import { verifiedAssets } from '#/core/assets/verified_assets';
import type { CoinType } from '#/core/coins/coin_type';
import { AssetPortion, LockedBalanceSummary, PendingUnlockSample } from '#/core/sync/locked_balance_summary';
import { settlementOf } from '#/core/sync/settlement_of';

interface LockedSample {
  readonly share?: string;
  /** In whole units of the coin and of each of its tokens. */
  readonly locked?: number;
  readonly unlocked?: number;
  /** How many of the coin's tokens are locked as well, where it has that many. */
  readonly tokens?: number;
  /** False: no transfer explains the lock. */
  readonly explained?: boolean;
}

/** What a wallet of the coin has locked, for the gallery. */
export function sampleLockedBalance(
  coin: CoinType,
  { share = '37%', locked = 12.5, unlocked = 21.25, tokens = 0, explained = true }: LockedSample = {},
): LockedBalanceSummary {
  const native = nativeAsset(coin);
  const others = verifiedAssets.filter(({ id, chainCoin }) => chainCoin === coin && id !== native.id);
  const portions = (units: number) =>
    units === 0
      ? []
      : [native, ...others.slice(0, tokens)].map(
          (asset) => new AssetPortion({ asset, amount: atomic(asset, units) }),
        );
  const { spendableAt, secondsPerBlock } = settlementOf(coin);
  return new LockedBalanceSummary({
    locked: portions(locked),
    unlocked: portions(unlocked),
    lockedShareText: share,
    confirmationsRequired: spendableAt,
    secondsPerBlock,
    sample: explained
      ? new PendingUnlockSample({
          blocksMissing: Math.ceil(spendableAt * 0.7),
          pendingCount: 1,
          since: new Date(),
        })
      : null,
  });
}

function atomic({ decimals }: Asset, units: number): bigint {
  return (BigInt(Math.round(units * 1e4)) * 10n ** BigInt(decimals)) / 10n ** 4n;
}
