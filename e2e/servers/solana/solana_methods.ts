/*
 * Builds the table of RPC methods for one view, from two handlers of its own and those of three
 * other modules. Its own read the view at each call, so their answers move on with it.
 */
import type { RpcMethods } from '../json_rpc';
import { accountMethods } from './account_methods';
import { slotsPerEpoch } from './chain_figures';
import { historyMethods } from './history_methods';
import { sendingMethods } from './sending_methods';
import type { SolanaView } from './solana_view';

/** What wallets ask of a node, answered from the chain as the node sees it. */
export function solanaMethods(view: SolanaView): RpcMethods {
  return {
    getBlockHeight: () => view.blockHeight,
    // Quotient and remainder of the same slot: `epoch` * `slotsInEpoch` + `slotIndex` is
    // `absoluteSlot` again.
    getEpochInfo: () => ({
      absoluteSlot: view.slot,
      blockHeight: view.blockHeight,
      epoch: Math.floor(view.slot / slotsPerEpoch),
      slotIndex: view.slot % slotsPerEpoch,
      slotsInEpoch: slotsPerEpoch,
      transactionCount: null,
    }),
    ...accountMethods(view),
    ...historyMethods(view),
    ...sendingMethods(view),
  };
}
