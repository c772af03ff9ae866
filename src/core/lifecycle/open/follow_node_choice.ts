import { withTimeLimit } from '#/toolkit/timers';
import { CoinType } from '../../coins/coin_type';
import type { NodeSelectionService } from '../../nodes/node_selection_service';
import { repoint } from '../../session/engine_node_reconnector';
import { AppLogger } from '../../utils/logger';
import type { LifecycleWallet } from '../../wallet/lifecycle_wallet';

const limitMs = 2_000;

/** How a log line tells of it. */
export interface FollowWords {
  /** "Unlock: node pick landed mid-open" */
  readonly landed: string;
  /** "repointing" */
  readonly moving: string;
  /** "Unlock: post-open repoint" */
  readonly move: string;
  /** "bound node" */
  readonly before: string;
}

interface FollowOptions {
  /** Its scan has only just begun and loses nothing with the node. Default: false. */
  readonly isNew?: boolean;
}

/** Leads a wallet to the node that was chosen while it opened at `boundUrl`. It can be used before it gets there. */
export async function followNodeChoice(
  wallet: LifecycleWallet,
  boundUrl: string,
  nodes: Pick<NodeSelectionService, 'activeNode'>,
  { landed, moving, move, before }: FollowWords,
  { isNew = false }: FollowOptions = {},
): Promise<void> {
  const { coin } = wallet;
  const { url } = nodes.activeNode(coin);
  if (url === boundUrl) {
    return;
  }
  if (wallet.isRestoreScanActive && !isNew && coin !== CoinType.monero) {
    AppLogger.i(`${landed} while the ${coin.name} wallet scans; it stays at ${boundUrl}.`);
    return;
  }
  AppLogger.i(`${landed}; ${moving} ${coin.name} wallet to ${url}.`);
  try {
    await withTimeLimit(repoint(wallet, url), limitMs, () =>
      AppLogger.i(`${move} to ${url} goes on in the background.`),
    );
  } catch (error) {
    AppLogger.w(`${move} to ${url} failed (keeping the ${before}): ${error}`);
  }
}
