/*
 * Makes sample values for tests and the gallery: MoonPay's settings, a screen's state, a stored
 * sale and a deposit ready to be confirmed. Assets and their codes come from RampAssets, so the
 * samples fit the given coin. Most take `changes`, which are spread last and replace whole fields.
 * Values that were worked out from a default are not worked out again, so fields that belong
 * together have to be changed together.
 */
import { AssetBalance } from '#/core/assets/asset_balance';
import { CoinType } from '#/core/coins/coin_type';
import { sampleAddresses } from '#/core/contacts/testing/sample_contacts';
import { TransferRequest } from '#/core/payments/transfer_request';
import { NoSendOptions } from '#/core/wallet/chain_send_options';
import { samplePending } from '#/features/staking/testing/sample_pending';
import { Decimal } from '../domain/decimal';
import { RampAssets } from '../domain/ramp_assets';
import { RampConfig } from '../domain/ramp_config';
import { RampOrderRecord } from '../domain/ramp_order_record';
import { SellDepositDraft } from '../domain/sell/sell_deposit_draft';
import { VerifiedSellDeposit } from '../domain/sell/verified_sell_deposit';
import type { RampFields } from '../presentation/state/ramp_fields';
import { RampState } from '../presentation/state/ramp_state';

/**
 * Text that can't be read still becomes a Decimal, so a sample never holds null here.
 */
const decimal = (text: string) => Decimal.read(text) ?? new Decimal({ text });

/** Takes purchases from 20 to 30,000 of this money, and sales from 0.01 to 5,000 coins. */
export function sampleRampConfig(changes: Partial<RampConfig> = {}): RampConfig {
  // Every asset code gets this same object, so all of them have equal limits.
  const limits = {
    buy: { minFiat: decimal('20'), maxFiat: decimal('30000') },
    sell: { min: decimal('0.01'), max: decimal('5000'), precision: null },
  };
  const codes = ['btc', 'eth', 'usdt', 'usdc', 'trx', 'usdt_trx', 'bch'];
  return new RampConfig({
    environment: 'production',
    fiat: 'usd',
    buyAllowed: true,
    sellAllowed: true,
    country: 'US',
    state: null,
    assets: new Map(codes.map((code) => [code, limits])),
    ...changes,
  });
}

/** MoonPay takes orders from a wallet that has 1.2345 of each asset. */
export function sampleRampState(coin: CoinType, changes: Partial<RampFields> = {}): RampState {
  const balances = RampAssets.assetsFor(coin).map((asset) => {
    // Multiplied before it is divided, since bigint division drops the remainder: with 8 decimals,
    // 12,345 * 10^8 / 10^4 = 123,450,000, which is 1.2345 coins.
    const total = (12_345n * 10n ** BigInt(asset.decimals)) / 10_000n;
    return [asset.id, new AssetBalance({ asset, total, unlocked: total })] as const;
  });
  // The changes come last, so a test can take away even what makes the state ready, such as the
  // config.
  return RampState.initial(coin).copyWith({
    load: 'ready',
    config: sampleRampConfig(),
    balances: new Map(balances),
    walletAddress: sampleAddresses[coin.name],
    ...changes,
  });
}

/** A sale that waits for its coins. */
export function sampleRampOrder(coin: CoinType, changes: Partial<RampOrderRecord> = {}): RampOrderRecord {
  const [asset] = RampAssets.assetsFor(coin);
  // Settled before the record is made, so that the code below belongs to a changed asset too. A
  // coin without traded assets falls back to 'btc'.
  const assetId = changes.assetId ?? asset?.id ?? '';
  return new RampOrderRecord({
    externalTransactionId: 'a1b2c3d4-e5f6-7890-abcd-ef0123456789',
    walletId: 'wallet',
    flow: 'sell',
    code: RampAssets.codeFor(coin, assetId) ?? 'btc',
    assetId,
    amount: '0.5',
    fiat: 'usd',
    environment: 'production',
    createdAt: Date.UTC(2026, 11, 31, 15, 7),
    updatedAt: Date.UTC(2026, 11, 31, 15, 7),
    state: 'awaitingDeposit',
    ...changes,
  });
}

export function sampleSellDeposit(
  coin: CoinType,
  changes: Partial<VerifiedSellDeposit> = {},
): SellDepositDraft {
  const [asset = null] = RampAssets.assetsFor(coin);
  // A deposit needs a real asset to send. Callers with any coin at hand go through `tradedCoin`
  // first.
  if (!asset) {
    throw new Error(`Nothing is sold from ${coin.displayName}`);
  }
  // The amount is stated twice, as 0.5 and in atomic units: 50,000,000 with 8 decimals. A test
  // that changes one has to change the other.
  const deposit = new VerifiedSellDeposit({
    address: sampleAddresses[coin.name],
    amount: decimal('0.5'),
    atomicAmount: 10n ** BigInt(asset.decimals) / 2n,
    isAddressCompared: true,
    ...changes,
  });
  // Takes address and amount from the deposit after its changes, so that the request pays exactly
  // what was verified.
  const request = new TransferRequest({
    asset,
    destination: deposit.address,
    amount: deposit.atomicAmount,
    fee: 0n,
    options: NoSendOptions.instance,
    comment: '',
  });
  // 0.00021 of the coin itself, even when a token is sold: 210 units with 6 decimals. A coin with
  // fewer than 5 decimals would make the exponent negative, and bigint throws on that.
  const fee = 21n * 10n ** BigInt(coin.decimals - 5);
  // The sample's own fee is replaced. Only Tron has a ceiling, at twice the fee: 420 units for a
  // fee of 210.
  const pending = {
    ...samplePending(deposit.atomicAmount),
    fee,
    feeCeiling: coin === CoinType.tron ? 2n * fee : null,
  };
  return new SellDepositDraft({ coin, asset, deposit, request, pending });
}

/** For samples on a phone of any coin: the chains on which nothing is traded show another one. */
export function tradedCoin(coin: CoinType): CoinType {
  return RampAssets.assetsFor(coin).length > 0 ? coin : CoinType.ethereum;
}
