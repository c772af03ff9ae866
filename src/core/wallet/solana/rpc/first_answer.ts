import { nodeHost } from '../../../nodes/node_host';
import { AppLogger } from '../../../utils/logger';
import type { SolanaAccess } from '../solana_access';
import type { SolanaRpc } from './solana_rpc';

/**
 * Asks what many nodes refuse: the service that knows more, then the node. Null when neither answers. `what` is for the
 * log.
 */
export async function firstAnswer<T>(
  access: SolanaAccess,
  rpc: SolanaRpc,
  what: string,
  ask: (source: SolanaRpc) => Promise<T>,
): Promise<T | null> {
  for (const source of [access.sideRpc(), rpc]) {
    try {
      if (source) {
        return await ask(source);
      }
    } catch (error) {
      AppLogger.d(`${what}: ${nodeHost(source?.url ?? '')} refused: ${error}`);
    }
  }
  return null;
}
