import { CoinType } from '#/core/coins/coin_type';
import { atomicToDecimal } from '#/core/money/atomic_to_decimal';
import { CuratedSwapAssets } from '#/core/swaps/curated_swap_assets';
import type { SwapAsset } from '#/core/swaps/swap_asset';
import { BridgeCoin } from '#/features/swap/domain/bridge/bridge_coin';
import { builtInDestinations, etherAddress } from '#/features/swap/domain/bridge/payout_destinations';
import { Value } from '#/toolkit/value';

/** Finer amounts can't be ordered. */
const finestPlaces = 8;
/** Their price moves until the payout: a fraction is added, so that never too little arrives. */
const neverLess = ['ETH:ETH', 'USDT:TRX'];
const offeredFirst = ['USDT:ETH', 'USDC:ETH'];

/** What a payee can be paid in. Amounts are in atomic units of the swap asset, which can differ from those on the chain. */
export class PrivatePayPayout extends Value<{
  readonly asset: SwapAsset;
  /** The chain on which the payee is paid. */
  readonly network: CoinType;
  /** "ERC-20" or "TRC-20"; null for a chain's own coin. */
  readonly standard: string | null;
  /** On its own chain. */
  readonly networkDecimals: number;
  /** Of a typed amount. */
  readonly inputDecimals: number;
  /** The payee may get a fraction more than asked. */
  readonly mayReceiveMore: boolean;
}> {
  /** Null: the bridge doesn't pay it out. */
  static byKey(key: string): PrivatePayPayout | null {
    const asset = CuratedSwapAssets.byKey(key);
    if (!asset) {
      return null;
    }
    const coin = BridgeCoin.forKey(asset.key);
    if (coin) {
      return payoutOf(asset, coin.coinType, null, coin.decimals);
    }
    const row = builtInDestinations.get(asset.key);
    if (!row) {
      return null;
    }
    const isTron = row.chain === 'TRON';
    const tokenStandard = isTron ? 'TRC-20' : 'ERC-20';
    return payoutOf(
      asset,
      isTron ? CoinType.tron : CoinType.ethereum,
      row.address === etherAddress ? null : tokenStandard,
      row.decimals,
    );
  }

  static forEthereumToken(contract: string): PrivatePayPayout | null {
    const address = contract.trim().toLowerCase();
    const [key] =
      [...builtInDestinations].find(([, row]) => row.chain === 'ETHEREUM' && row.address === address) ?? [];
    return key === undefined ? null : PrivatePayPayout.byKey(key);
  }

  /** What may be meant by an address on Ethereum alone. */
  static get onEthereum(): readonly PrivatePayPayout[] {
    const others = [...builtInDestinations].filter(([, { chain }]) => chain === 'ETHEREUM');
    const keys = new Set([...offeredFirst, ...others.map(([key]) => key)]);
    return [...keys].flatMap((key) => PrivatePayPayout.byKey(key) ?? []);
  }

  get key(): string {
    return this.asset.key;
  }

  /** Never less than the text says: what is finer than can be ordered is rounded up. Null: it is no amount. */
  amountFromDecimal(text: string): bigint | null {
    const [match, whole = '', fraction = ''] = /^(\d*)(?:\.(\d*))?$/.exec(text.trim()) ?? [];
    if (match === undefined || whole + fraction === '') {
      return null;
    }
    const places = this.inputDecimals;
    const kept = BigInt((whole || '0') + fraction.padEnd(places, '0').slice(0, places));
    const isFiner = /[1-9]/.test(fraction.slice(places));
    return this.fromInputUnits(isFiner ? kept + 1n : kept);
  }

  /** From what the token's contract counts, rounded up as well. */
  amountFromTokenUnits(units: bigint): bigint {
    const scale = 10n ** BigInt(this.networkDecimals - this.inputDecimals);
    return this.fromInputUnits((units + scale - 1n) / scale);
  }

  /** As the amount field writes it. */
  inputFor(amount: bigint): string {
    return atomicToDecimal(amount, this.asset.decimals);
  }

  private fromInputUnits(units: bigint): bigint {
    return units * 10n ** BigInt(this.asset.decimals - this.inputDecimals);
  }
}

function payoutOf(
  asset: SwapAsset,
  network: CoinType,
  standard: string | null,
  networkDecimals: number,
): PrivatePayPayout {
  return new PrivatePayPayout({
    asset,
    network,
    standard,
    networkDecimals,
    inputDecimals: Math.min(networkDecimals, finestPlaces, asset.decimals),
    mayReceiveMore: neverLess.includes(asset.key),
  });
}
