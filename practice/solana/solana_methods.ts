import type { RpcMethods } from '../servers/json_rpc';
import { accountMethods } from './account_methods';
import { historyMethods } from './history_methods';
import { sendingMethods } from './sending_methods';
import type { SolanaView } from './solana_view';
import { stakingMethods } from './staking_methods';

/** What wallets ask of a node, answered from the chain as the node sees it. */
export function solanaMethods(view: SolanaView): RpcMethods {
  return {
    getBlockHeight: () => view.blockHeight,
    ...accountMethods(view),
    ...historyMethods(view),
    ...sendingMethods(view),
    ...stakingMethods(view),
  };
}
