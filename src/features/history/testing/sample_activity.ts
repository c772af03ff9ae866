/*
 * Builds made-up transfers for a coin, choosing the rows by what the chain is capable of. One
 * helper inside `sampleTransfers` makes each transfer and advances a shared age and count, so the
 * order of the calls decides both the timestamps and the transaction ids. Amounts are written in
 * whole coins and go through `units`.
 */
import { chainCapabilities } from '#/config/chain_capabilities';
import type { Asset } from '#/core/assets/asset';
import { AssetRegistry, assetRegistryToken } from '#/core/assets/asset_registry';
import { nativeAsset } from '#/core/assets/native_asset';
import { VerifiedAssets, verifiedAssets } from '#/core/assets/verified_assets';
import type { CoinType } from '#/core/coins/coin_type';
import { WalletTransfer } from '#/core/wallet/wallet_transfer';
import { FakePreferences } from '#/platform/preferences/fake_preferences';
import { sl } from '#/toolkit/locator';

const minute = 60_000;
const day = 24 * 60 * minute;

/** Where no app has started: names the tokens of the samples. */
export function initSampleAssets(): void {
  // A registry that is already registered stays in place, so this can be called repeatedly or
  // beside a running app.
  if (!sl.isRegistered(assetRegistryToken)) {
    sl.registerSingleton(assetRegistryToken, new AssetRegistry(new FakePreferences()));
  }
}

/** What a wallet of the coin has seen, newest first: every kind of row that the chain can have. */
export function sampleTransfers(coin: CoinType, now = Date.now()): readonly WalletTransfer[] {
  const { multiAsset, nativeStaking, shieldedPools, onChainComment } = chainCapabilities[coin.name];
  const native = nativeAsset(coin);
  // Undefined for a chain without a verified token of its own; the token rows are then left out.
  const token = verifiedAssets.find((asset) => asset.chainCoin === coin && asset.id !== native.id);
  const fee = units(native, 0.00042);
  let age = 0;
  let count = 0;
  // The sign of `amount` gives the direction, and outgoing transfers alone carry a fee. `-0`
  // therefore makes an outgoing transfer that moves nothing but still costs the fee. `changes`
  // comes last and overrides anything derived.
  const transfer = (asset: Asset, amount: number, changes: Partial<WalletTransfer> = {}) => {
    // Each call goes back another 4.8 hours, also when the timestamp is overridden: the third
    // transfer is 14.4 hours old.
    age += day / 5;
    count += 1;
    return new WalletTransfer({
      txId: `${count}`.padStart(64, 'c0ffee'),
      assetId: asset.id,
      amount: units(asset, Math.abs(amount)),
      incoming: amount > 0,
      confirmations: 20,
      timestamp: new Date(now - age),
      feeAtomic: amount > 0 ? null : fee,
      ...changes,
    });
  };
  const swap = (sold: Asset, bought: Asset) => {
    const out = transfer(sold, -120.5);
    // Both halves share the id and time of the outgoing one, as they belong to one transaction.
    return [out, transfer(bought, 3.25, { txId: out.txId, timestamp: out.timestamp })];
  };
  return [
    transfer(native, 1.5, { confirmations: 0, timestamp: new Date(now - minute) }),
    transfer(native, -0.25, { confirmations: 1, timestamp: new Date(now - 9 * minute) }),
    transfer(native, 2.75, { comment: onChainComment ? 'Thank you for the dinner! See you on Sunday.' : '' }),
    ...(multiAsset && token ? [transfer(token, 1_234_567.1234), ...swap(token, native)] : []),
    ...(coin.name === 'zano' ? [transfer(VerifiedAssets.tdUsd, -25)] : []),
    ...(shieldedPools
      ? [
          transfer(native, 0.8, { privacy: 'transparent' }),
          transfer(native, 12.5, { privacy: 'shielded' }),
          transfer(native, -0.5, { privacy: 'mixed' }),
          transfer(native, -0, { purpose: 'shield' }),
          transfer(native, -0, { purpose: 'poolMigration' }),
        ]
      : []),
    ...(nativeStaking
      ? [
          transfer(native, 32.1, { purpose: 'stakeWithdrawal' }),
          transfer(native, -0, { purpose: 'unstake' }),
          transfer(native, -32, { purpose: 'stake' }),
        ]
      : []),
    ...(chainCapabilities[coin.name].contractTokens
      ? [transfer(native, -0, { purpose: 'approval' }), transfer(native, -0, { purpose: 'contractCall' })]
      : []),
    transfer(native, -0, { purpose: 'selfTransfer' }),
    transfer(native, -12_345.12345678),
    transfer(native, 0.00000123),
  ];
}

/** A number of whole coins in atomic units. */
export function units({ decimals }: Asset, amount: number): bigint {
  // Rounds to eight decimal places first, then scales with bigints: 2.5 at four decimals is
  // 250,000,000 × 10,000 / 100,000,000 = 25,000. The division cuts off what the asset can't hold,
  // so 0.00000123 at four decimals becomes 0. Up to about 90 million coins, the product stays
  // within the integers that a number holds exactly.
  return (BigInt(Math.round(amount * 1e8)) * 10n ** BigInt(decimals)) / 10n ** 8n;
}
