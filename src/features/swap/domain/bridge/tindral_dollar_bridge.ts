import { Env } from '#/config/env';
import { VerifiedAssets } from '#/core/assets/verified_assets';
import { CoinType } from '#/core/coins/coin_type';
import type { SwapAsset } from '#/core/swaps/swap_asset';
import { BridgeCoin, explorerUrlFor } from './bridge_coin';
import type { BridgeDepositRoute } from './bridge_deposit_route';
import {
  builtInDestinations,
  etherAddress,
  type TindralDollarBridgeDestination,
} from './payout_destinations';

const tdUsdKey = 'TDUSD:ZANO';
const zanoKey = 'ZANO:ZANO';
const depositStart = 'deposit:';
const evmAddress = /^0x[0-9a-f]{40}$/;

const { tdUsd, usdcOnEthereum, usdtOnEthereum, usdtOnTron, zano } = VerifiedAssets;

/** By the key of the asset that is paid. */
const depositRoutes: ReadonlyMap<string, BridgeDepositRoute> = new Map([
  [
    'USDC:ETH',
    {
      chain: 'ETHEREUM',
      symbol: 'USDC',
      address: usdcOnEthereum.contract ?? '',
      decimals: 6,
      poolType: 'PSM_DIRECT',
      feeTier: 0,
      tickSpacing: 0,
      requiresZeroReset: false,
    },
  ],
  [
    'USDT:ETH',
    {
      chain: 'ETHEREUM',
      symbol: 'USDT',
      address: usdtOnEthereum.contract ?? '',
      decimals: 6,
      poolType: 'V3',
      feeTier: 100,
      tickSpacing: 0,
      requiresZeroReset: true,
    },
  ],
  [
    'ETH:ETH',
    {
      chain: 'ETHEREUM',
      symbol: 'ETH',
      address: etherAddress,
      decimals: 18,
      poolType: 'NATIVE_V4',
      feeTier: 500,
      tickSpacing: 10,
      requiresZeroReset: false,
    },
  ],
  [
    'USDT:TRX',
    {
      chain: 'TRON',
      symbol: 'USDT',
      address: usdtOnTron.contract ?? '',
      decimals: 6,
      poolType: 'USDT0_OFT',
      feeTier: 0,
      tickSpacing: 0,
      requiresZeroReset: true,
    },
  ],
]);

/** What is known about the dollar bridge without asking it. */
export const TindralDollarBridge = {
  isZanoSale: ({ key }: SwapAsset): boolean => key === zanoKey,

  /** The id on Zano of what the bridge takes for a payout. */
  sourceAssetIdFor: ({ key }: SwapAsset): string | null =>
    key === tdUsdKey ? tdUsd.id : key === zanoKey ? zano.id : null,

  isPayoutSource: (asset: SwapAsset): boolean => TindralDollarBridge.sourceAssetIdFor(asset) !== null,

  destinationFor: (from: SwapAsset, to: SwapAsset): TindralDollarBridgeDestination | null =>
    (TindralDollarBridge.isPayoutSource(from) && builtInDestinations.get(to.key)) || null,

  /** Whether the bridge's own list of tokens goes before ours. */
  registryServes: ({ key, network }: SwapAsset): boolean =>
    network.toUpperCase() === 'ETH' && key !== 'DAI:ETH',

  /** Such a payout is priced by the bridge's rates, and others by an estimate. */
  isPricedByRates: ({ chain, symbol }: TindralDollarBridgeDestination): boolean =>
    chain !== 'TRON' && ['USDT', 'USDC', 'DAI'].includes(symbol.toUpperCase()),

  normalizeAccount: ({ chain }: TindralDollarBridgeDestination, account: string): string =>
    chain === 'TRON' ? account.trim() : account.trim().toLowerCase(),

  /** Null: not a coin that is paid in for tdUSD. */
  coinDepositFor: (from: SwapAsset, to: SwapAsset): BridgeCoin | null =>
    to.key === tdUsdKey ? BridgeCoin.forKey(from.key) : null,

  coinPayoutFor: (from: SwapAsset, to: SwapAsset): BridgeCoin | null =>
    TindralDollarBridge.isPayoutSource(from) ? BridgeCoin.forKey(to.key) : null,

  /** Null: the wallet can't pay this swap into the bridge's contracts. */
  depositRouteFor: (from: SwapAsset, to: SwapAsset): BridgeDepositRoute | null =>
    (TindralDollarBridge.isPayoutSource(to) && depositRoutes.get(from.key)) || null,

  /** Whatever is received. */
  depositRouteOf: (from: SwapAsset): BridgeDepositRoute | null => depositRoutes.get(from.key) ?? null,

  /** Null: tdUSD, which nobody has to name. */
  payoutAssetFor: ({ key }: SwapAsset): 'ZANO' | null => (key === zanoKey ? 'ZANO' : null),

  /** The places of the whole numbers in which sessions tell what came in. */
  depositApiDecimalsFor: (from: SwapAsset): number => (TindralDollarBridge.isZanoSale(from) ? 12 : 4),

  encodeOrderId: (routeId: string, createdMs: number): string => `${routeId}|${createdMs}`,

  decodeOrderId(id: string): { readonly routeId: string; readonly createdMs: number | null } {
    const end = id.lastIndexOf('|');
    if (end <= 0) {
      return { routeId: id, createdMs: null };
    }
    const time = id.slice(end + 1);
    return { routeId: id.slice(0, end), createdMs: /^\d+$/.test(time) ? Number(time) : null };
  },

  /** For a deposit that the wallet paid into the bridge's contracts, by the UUID of its note. */
  encodeDepositOrderId: (uuid: string): string => depositStart + uuid,
  isDepositOrderId: (id: string): boolean => id.startsWith(depositStart),
  depositUuidOf: (id: string): string =>
    TindralDollarBridge.isDepositOrderId(id) ? id.slice(depositStart.length) : id,

  /** The key of what the bridge says that it has paid on Zano. */
  settledAssetKeyFor(value: unknown): string | null {
    const name = `${value ?? ''}`.trim().toUpperCase();
    return name === 'ZANO' ? zanoKey : name === 'TDUSD' ? tdUsdKey : null;
  },

  payoutHash(value: unknown): string {
    const hash = `${value ?? ''}`.trim();
    return hash === '<HIDDEN>' ? '' : hash;
  },

  zanoExplorerUrl: (txId: string): string => explorerUrlFor(CoinType.zano, txId),

  /** Without the code for machines at the end: "Too small (MIN_DEPOSIT)". */
  refusalText(text: string): string {
    const code = /\((?:[A-Z]+(?:_[A-Z]+)+|CAP|DISABLED)\)$/;
    return text.trimEnd().replace(code, '').trim() || text;
  },

  sameEvmAddress(a: string, b: string): boolean {
    const [one, other] = [a, b].map((address) => address.trim().toLowerCase());
    return one === other && evmAddress.test(one ?? '');
  },

  /** Our own record of the contract that the bridge names for deposits. Null: nothing may go there. */
  knownDepositRouter(address: string): string | null {
    const known = Env.bridgeEthereumRouter;
    return TindralDollarBridge.sameEvmAddress(known, address) ? known : null;
  },
  knownTronDepositRouter: (address: string): string | null =>
    (address.trim() === Env.bridgeTronRouter && Env.bridgeTronRouter) || null,
} as const;
