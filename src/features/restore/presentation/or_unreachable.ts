import type { NetworkInfo } from '#/core/network/network_info';
import { errorType } from '#/core/utils/error_type';
import { AppLogger } from '#/core/utils/logger';

/** A cloud that doesn't answer says "offline". Who has a connection is told that it is the cloud. */
export async function orUnreachable<Kind extends string>(
  error: Kind,
  network: Pick<NetworkInfo, 'isConnected'>,
): Promise<Kind | 'unreachable'> {
  if (error !== 'offline') {
    return error;
  }
  try {
    return (await network.isConnected()) ? 'unreachable' : error;
  } catch (cause) {
    AppLogger.w(`CloudRestore: the connection is unknown (${errorType(cause)}).`);
    return error;
  }
}
