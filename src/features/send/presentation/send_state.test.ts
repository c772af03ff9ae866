import { describe, expect, test } from 'vitest';
import { Asset } from '#/core/assets/asset';
import { AssetBalance } from '#/core/assets/asset_balance';
import { nativeAsset } from '#/core/assets/native_asset';
import { VerifiedAssets } from '#/core/assets/verified_assets';
import { CoinType } from '#/core/coins/coin_type';
import { SyncedSyncStatus, SyncingSyncStatus } from '#/core/wallet/sync_status';
import type { SendBlocker } from './send_fields';
import { SendState } from './send_state';

const { zano, bitcoin, ethereum, bitcoinCash } = CoinType;
const { tdUsd, zano: zanoCoin } = VerifiedAssets;

const balancesOf = (...entries: [asset: Asset, unlocked: bigint][]) =>
  new Map(
    entries.map(([asset, unlocked]) => [asset.id, new AssetBalance({ asset, total: unlocked, unlocked })]),
  );

const stateOf = (coin: CoinType, changes: Partial<SendState> = {}) =>
  SendState.initial({
    coin,
    asset: nativeAsset(coin),
    amountDenomination: 'crypto',
    syncStatus: SyncedSyncStatus.instance,
    hasSyncedOnce: true,
  }).copyWith({ destination: 'somebody', ...changes });

const oneZano = 10n ** 12n;

test.each<[what: string, state: SendState, blocker: SendBlocker | null]>([
  ['all but the fee', zanoSend('0.99', oneZano), null],
  ['the fee too', zanoSend('1', oneZano), 'insufficientFee'],
  ['more than there is', zanoSend('1.1', oneZano), 'insufficientBalance'],
  ['a token, and no ZANO for the fee', zanoSend('', oneZano / 200n, tdUsd), 'feeShortfall'],
  ['a token', zanoSend('5', oneZano / 100n, tdUsd), null],
  ['nothing', zanoSend(' ', oneZano), 'amountEmpty'],
  ['zero', zanoSend('0.000', oneZano), 'amountNotPositive'],
  ['no number', zanoSend('1.2.3', oneZano), 'amountInvalid'],
  [
    'dollars without a price',
    zanoSend('5', oneZano).copyWith({ amountDenomination: 'fiat' }),
    'amountInvalid',
  ],
  ['to nobody', zanoSend('0.5', oneZano).copyWith({ destination: ' ' }), 'addressEmpty'],
  [
    'to an alias that is looked up',
    zanoSend('0.5', oneZano).copyWith({ aliasStatus: 'resolving' }),
    'aliasUnresolved',
  ],
])('a Zano wallet sends %s: %s', (_, state, blocker) => {
  expect(state.reviewBlocker).toBe(blocker);
});

function zanoSend(amountInput: string, unlocked: bigint, asset = zanoCoin): SendState {
  return stateOf(zano, { amountInput, asset, balances: balancesOf([tdUsd, 100_000n], [zanoCoin, unlocked]) });
}

test('the maximum leaves the fee only where it is known', () => {
  expect(zanoSend('', oneZano).maxSpendableAtomic).toBe((oneZano * 99n) / 100n);
  expect(zanoSend('', 1n).maxSpendableAtomic).toBe(0n);
  expect(zanoSend('', oneZano, tdUsd).maxSpendableAtomic).toBe(100_000n);
  const balances = balancesOf([nativeAsset(bitcoin), 50n]);
  expect(stateOf(bitcoin, { balances }).maxSpendableAtomic).toBe(50n);
});

describe('what can be chosen', () => {
  const token = (ticker: string) =>
    new Asset({ id: ticker, ticker, name: ticker, decimals: 6, chain: 'zano' });
  const balances = balancesOf(
    [token('XYZ'), 1n],
    [zanoCoin, 1n],
    [token('abc'), 1n],
    [token('xmr'), 1n],
    [tdUsd, 1n],
  );
  const tickers = (state: SendState) => state.selectableAssets.map(({ ticker }) => ticker);

  test('is what the wallet shows, and what is chosen already', () => {
    expect(tickers(stateOf(zano, { balances }))).toEqual(['tdUSD', 'ZANO', 'abc', 'XYZ']);
    const enabledAssetIds = new Set([zanoCoin.id]);
    expect(tickers(stateOf(zano, { balances, enabledAssetIds }))).toEqual(['ZANO']);
    expect(tickers(stateOf(zano, { balances, enabledAssetIds, asset: tdUsd }))).toEqual(['tdUSD', 'ZANO']);
    expect(tickers(stateOf(zano, { asset: token('abc') }))).toEqual(['tdUSD', 'ZANO', 'abc']);
    expect(tickers(stateOf(bitcoin))).toEqual(['BTC']);
  });
});

test.each([
  [bitcoin, 2, 100, 2300],
  [bitcoin, 0, 100, null],
  [bitcoin, 6, 100, null],
  [ethereum, 5, 200, 0],
  [ethereum, 11, -5, 12],
  [bitcoinCash, 0, 0, null],
])('$name with %i confirmations, %i seconds ago: %s seconds left', (coin, confirmations, ago, left) => {
  const progress = stateOf(coin, { confirmations, confirmationsSampledAt: new Date(0) }).confirmationProgress;
  expect(progress?.remainingAt(new Date(ago * 1000))).toBe(left === null ? null : left * 1000);
});

test('a payment can have several transactions', () => {
  const state = stateOf(bitcoin, { txHash: 'a; b;;' });
  expect([state.txHashes, state.primaryTxHash]).toEqual([['a', 'b'], 'a']);
});

test('a review waits for the scan where the wallet has to know the chain first', () => {
  const syncStatus = new SyncingSyncStatus({ current: 1, target: 2 });
  const waits = (coin: CoinType, changes: Partial<SendState> = {}) =>
    stateOf(coin, { status: 'validating', syncStatus, ...changes }).waitsForScan;
  expect([waits(CoinType.zcash), waits(bitcoin), waits(zano)]).toEqual([true, false, false]);
  expect(waits(CoinType.zcash, { syncStatus: SyncedSyncStatus.instance })).toBe(false);
  expect(waits(CoinType.zcash, { status: 'form' })).toBe(false);
});
