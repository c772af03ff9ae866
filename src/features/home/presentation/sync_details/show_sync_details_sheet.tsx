/*
 * Opens the sync sheet and keeps it current while it is shown. It joins three live sources: the
 * home's state for the figures, the monitor for the node that the wallet asks, and the node
 * selection for the one set for the coin. They reach the view as plain props, and its presses come
 * back here as a node switch, a reopening or a close.
 */
import { useCallback, useEffect, useState, useSyncExternalStore } from 'react';
import type { CoinType } from '#/core/coins/coin_type';
import type { DaemonNode } from '#/core/nodes/daemon_node';
import { type NodeSelectionService, nodeSelectionServiceToken } from '#/core/nodes/node_selection_service';
import { nodeMonitorToken } from '#/core/session/node_monitor';
import { EngineStoppedSyncStatus } from '#/core/wallet/sync_status';
import { showCardSheet } from '#/design_system/surfaces/card_sheet';
import { HomeMessages } from '#/l10n/home_messages';
import type { StateHolder } from '#/toolkit/bloc';
import { sl } from '#/toolkit/locator';
import type { Router } from '#/toolkit/navigation/router';
import { useCloseWith } from '#/toolkit/navigation/use_close_with';
import { useRoute } from '#/toolkit/navigation/use_route';
import { snackBarsToken } from '#/toolkit/overlays/snack_bars';
import { useBlocState } from '#/toolkit/use_bloc_state';
import { useListenable } from '#/toolkit/use_listenable';
import type { WalletHomeState } from '../wallet_home_state';
import { SyncDetailsView } from './sync_details_view';
import { tryAnotherNode } from './try_another_node';

interface SyncDetailsSheetProps {
  readonly home: StateHolder<WalletHomeState>;
  readonly walletName: string | null;
  /** The wallet reads its history for the first time since it was restored. */
  readonly isRestoring: boolean;
  /** Opens the wallet anew. */
  readonly onReopen: () => void;
}

export async function showSyncDetailsSheet(router: Router, props: SyncDetailsSheetProps): Promise<void> {
  await showCardSheet(router, HomeMessages.syncChipHint, () => <SyncDetailsSheet {...props} />);
}

function SyncDetailsSheet({ home, walletName, isRestoring, onReopen }: SyncDetailsSheetProps) {
  const route = useRoute();
  useCloseWith(home);
  const sync = useBlocState(
    home,
    ({ coin, syncBlocksPerSec, syncDisplayProgress, syncElapsed, syncEta, syncStatus }) => ({
      coin,
      syncBlocksPerSec,
      syncDisplayProgress,
      syncElapsed,
      syncEta,
      syncStatus,
    }),
  );
  const nodes = sl.get(nodeSelectionServiceToken);
  const activeNode = useActiveNode(nodes, sync.coin);
  const monitor = sl.get(nodeMonitorToken);
  // The initial value is kept for the sheet's whole life, whatever the monitor reports later.
  const [opened] = useState(monitor.connection);
  // The sheet goes on showing it while it closes, when the wallet has gone.
  const connection = useListenable(monitor, (monitor) => monitor.connection) ?? opened;
  // Asks for a fresh comparison on opening. The void matters, since an effect may return nothing
  // but a cleanup function.
  useEffect(() => void monitor.compareNow(), [monitor]);
  const [isSwitching, setSwitching] = useState(false);
  // The current node is passed as a function because the wallet may move during the search; a
  // value taken now would be out of date by then. If the connection has gone, the starting node
  // stands in.
  const switchNode = async (from: DaemonNode) => {
    setSwitching(true);
    const message = await tryAnotherNode(nodes, from, () => monitor.connection?.node ?? from);
    setSwitching(false);
    // Not once the sheet is closed.
    if (route.canPop) {
      sl.get(snackBarsToken).show(message);
    }
  };
  const reopen = () => {
    route.close();
    onReopen();
  };
  // Reached only when there is no connection now and there was none at opening. It has to stay
  // below the hooks, which must run in the same order on each render.
  if (!connection) {
    return null;
  }
  return (
    <SyncDetailsView
      sync={sync}
      isRestoring={isRestoring}
      walletName={walletName}
      connection={connection}
      chosenNode={nodes.selectionSource(sync.coin) === 'manual' ? activeNode : null}
      isSwitching={isSwitching}
      onSwitchNode={() => void switchNode(connection.node)}
      onReopen={sync.syncStatus instanceof EngineStoppedSyncStatus ? reopen : undefined}
      onClose={() => route.close()}
    />
  );
}

function useActiveNode(nodes: NodeSelectionService, coin: CoinType): DaemonNode {
  // A stable function keeps React from subscribing again on each render. The snapshot must give
  // the same object until the node changes, or React would keep rendering.
  const subscribe = useCallback((onChange: () => void) => nodes.activeNodeChanges.listen(onChange), [nodes]);
  return useSyncExternalStore(subscribe, () => nodes.activeNode(coin));
}
