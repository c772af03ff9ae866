import { FormatException } from '#/toolkit/format_exception';
import { NetworkException } from '../../../error/exceptions';
import { TransactionException } from '../../../error/transaction_errors';
import { WrongNetworkException } from '../../sync/wrong_network_exception';
import { SolanaRpcException, SolanaTransportException, SolanaWrongNetworkException } from './solana_rpc';

/** What stands before the error, by what went wrong. */
interface NodeTroubles {
  readonly unreachable: string;
  readonly refused: string;
  readonly wrongNetwork: string;
  readonly malformed: string;
}

/**
 * Does something that needs a node. When the node fails it, the error begins with these words; all others stay:
 *
 *     naming('Could not price the Solana send', () => stage(order));
 */
export async function naming<T>(words: string | NodeTroubles, work: () => Promise<T>): Promise<T> {
  const all = `${words}: `;
  const troubles =
    typeof words === 'string' ? { unreachable: all, refused: all, wrongNetwork: all, malformed: all } : words;
  try {
    return await work();
  } catch (error) {
    const isSilence = error instanceof SolanaRpcException && error.isSilence;
    if (isSilence || error instanceof SolanaTransportException) {
      throw new NetworkException(`${troubles.unreachable}${error}`);
    }
    if (error instanceof SolanaRpcException) {
      throw new TransactionException(`${troubles.refused}${error}`);
    }
    if (error instanceof SolanaWrongNetworkException) {
      throw new WrongNetworkException(`${troubles.wrongNetwork}${error}`);
    }
    if (error instanceof FormatException) {
      throw new TransactionException(`${troubles.malformed}${error}`);
    }
    throw error;
  }
}
