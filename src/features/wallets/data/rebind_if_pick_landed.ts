/*
 * Compares the node a new wallet was made at with the one active now, and connects the wallet to
 * the new one if they differ. A failed connection is only logged, so the caller goes on with a
 * usable wallet.
 */
import { CoinType } from '#/core/coins/coin_type';
import type { NodeSelectionService } from '#/core/nodes/node_selection_service';
import { AppLogger } from '#/core/utils/logger';
import type { LifecycleWallet } from '#/core/wallet/lifecycle_wallet';
import { Node } from '#/core/wallet/node';
import { withTimeLimit } from '#/toolkit/timers';

const limitMs = 2_000;

/** Leads a new wallet to the node that was chosen while it was made at `nodeUrl`. It can be used before it gets there. */
export async function rebindIfPickLanded(
  wallet: LifecycleWallet,
  nodeUrl: string,
  nodes: Pick<NodeSelectionService, 'activeNode'>,
): Promise<void> {
  const { coin } = wallet;
  const { url } = nodes.activeNode(coin);
  if (url === nodeUrl) {
    return;
  }
  // Other chains are moved even during a restore scan; a scanning Zano wallet keeps its node.
  if (coin === CoinType.zano && wallet.isRestoreScanActive) {
    AppLogger.i(`Onboarding: node pick landed mid-scan; the zano wallet stays at ${nodeUrl}.`);
    return;
  }
  AppLogger.i(`Onboarding: node pick landed mid-create; rebinding ${coin.name} wallet to ${url}.`);
  try {
    // After two seconds the caller goes on, while the connection attempt continues.
    await withTimeLimit(
      wallet.connectToNode(new Node({ address: url, state: 'disconnected' })),
      limitMs,
      () => AppLogger.i(`Onboarding: the rebind to ${url} goes on in the background.`),
    );
  } catch (error) {
    AppLogger.w(`Onboarding: rebind to ${url} failed (keeping the factory node): ${error}`);
  }
}
