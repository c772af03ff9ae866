import { ServerException } from '#/core/error/exceptions';
import { AppLogger } from '#/core/utils/logger';
import { BridgeDepositRoute, type ListedDepositRoute } from '../../../domain/bridge/bridge_deposit_route';
import { TindralDollarBridge } from '../../../domain/bridge/tindral_dollar_bridge';
import type { TindralDollarBridgeClient } from '../tindral_dollar_bridge_client';

/**
 * The route with the pool that the bridge uses now. Everything else is ours to know: with other decimals the deposit would
 * leave for next to nothing.
 */
export async function liveDepositRoute(
  client: Pick<TindralDollarBridgeClient, 'fetchDepositTokens'>,
  route: BridgeDepositRoute,
): Promise<BridgeDepositRoute> {
  let listed: ListedDepositRoute | null;
  try {
    listed = BridgeDepositRoute.fromRegistry(await client.fetchDepositTokens(), route.symbol);
  } catch (error) {
    AppLogger.w(
      `Bridge deposit registry unreachable, using the verified fallback route for ${route.symbol}: ${error}`,
    );
    return route;
  }
  if (!listed) {
    return route;
  }
  const { feeTier, requiresZeroReset, tickSpacing } = listed;
  const isSame =
    TindralDollarBridge.sameEvmAddress(listed.address, route.address) &&
    listed.decimals === route.decimals &&
    listed.poolType === route.poolType;
  // A pool has three bytes for each.
  if (!isSame || feeTier < 0 || feeTier >= 2 ** 24 || Math.abs(tickSpacing) >= 2 ** 23) {
    throw new ServerException(
      `The bridge listed another contract for ${route.symbol} than the one this wallet knows — nothing was deposited`,
    );
  }
  return {
    ...route,
    feeTier,
    tickSpacing,
    requiresZeroReset: requiresZeroReset || route.requiresZeroReset,
  };
}
