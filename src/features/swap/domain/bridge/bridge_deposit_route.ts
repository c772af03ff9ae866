import type { JsonObject } from '#/core/utils/json_object';

/**
 * How the bridge turns a deposit into dollars:
 * - "PSM_DIRECT": USDC, at par
 * - "V3", "NATIVE_V4": a token, or ether, through one pool
 * - "USDT0_OFT": USDT that crosses over from TRON
 */
type BridgePool = 'PSM_DIRECT' | 'V3' | 'NATIVE_V4' | 'USDT0_OFT';

/** One way into the bridge, which the wallet itself pays. */
export interface BridgeDepositRoute {
  readonly chain: 'ETHEREUM' | 'TRON';
  readonly symbol: string;
  /** The token's contract; the zero address for ether. */
  readonly address: string;
  readonly decimals: number;
  readonly poolType: BridgePool;
  /** Of the pool, as the exchange encodes it. */
  readonly feeTier: number;
  readonly tickSpacing: number;
  /** The token refuses to change an allowance but from or to 0. */
  readonly requiresZeroReset: boolean;
}

/** A row of the bridge's own list of deposits. */
export type ListedDepositRoute = Omit<BridgeDepositRoute, 'chain' | 'poolType'> & {
  readonly poolType: string;
};

export const BridgeDepositRoute = {
  isPsmDirect: ({ poolType }: BridgeDepositRoute): boolean => poolType === 'PSM_DIRECT',
  isNative: ({ poolType }: BridgeDepositRoute): boolean => poolType === 'NATIVE_V4',

  /** How far a price may move before an exact payout isn't covered any more, in basis points. */
  exactBufferBps(route: BridgeDepositRoute): number {
    return BridgeDepositRoute.isPsmDirect(route) ? 0 : BridgeDepositRoute.isNative(route) ? 50 : 10;
  },

  /** The first usable row for the asset on Ethereum. */
  fromRegistry(rows: readonly JsonObject[], symbol: string): ListedDepositRoute | null {
    const wanted = symbol.trim().toLowerCase();
    for (const row of rows) {
      const address = textIn(row.address);
      const poolType = textIn(row.poolType);
      const { decimals } = row;
      const isMeant =
        textIn(row.symbol).toLowerCase() === wanted &&
        textIn(row.chain).toUpperCase() === 'ETHEREUM' &&
        textIn(row.viaToken) === '';
      if (isMeant && address && poolType && typeof decimals === 'number' && Number.isInteger(decimals)) {
        return {
          symbol: textIn(row.symbol),
          address,
          decimals,
          poolType,
          feeTier: integerIn(row.feeTier),
          tickSpacing: integerIn(row.tickSpacing),
          requiresZeroReset: row.requiresZeroReset === true,
        };
      }
    }
    return null;
  },
} as const;

function textIn(value: unknown): string {
  return `${value ?? ''}`.trim();
}

function integerIn(value: unknown): number {
  const text = textIn(value);
  return /^[-+]?\d+$/.test(text) ? Number(text) : 0;
}
