// @vitest-environment happy-dom
import { act, cleanup, fireEvent, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { CoinType } from '#/core/coins/coin_type';
import type { DaemonNode } from '#/core/nodes/daemon_node';
import { nodesForCoin } from '#/core/nodes/node_presets';
import { type NodeSelectionService, nodeSelectionServiceToken } from '#/core/nodes/node_selection_service';
import { nodeMonitorToken } from '#/core/session/node_monitor';
import { newNodeMonitor } from '#/core/session/testing/new_node_monitor';
import { WalletSessionManager } from '#/core/session/wallet_session_manager';
import {
  ConnectingSyncStatus,
  EngineStoppedSyncStatus,
  FailedSyncStatus,
  ScanningSyncStatus,
  type SyncStatus,
} from '#/core/wallet/sync_status';
import { FakeLifecycleWallet } from '#/core/wallet/testing/fake_lifecycle_wallet';
import { sl } from '#/toolkit/locator';
import type { Router } from '#/toolkit/navigation/router';
import { SnackBars, snackBarsToken } from '#/toolkit/overlays/snack_bars';
import { BroadcastStream } from '#/toolkit/stream';
import { SampleHome } from '../../testing/sample_home';
import { showRouter } from '../../testing/show_router';
import { showSyncDetailsSheet } from './show_sync_details_sheet';

const { bitcoin } = CoinType;
/**
 * The cast holds only while the coin has at least three presets. Each has its part: the first is
 * in use and fails, the second is next in line, and the third answers fastest.
 */
const [first, second, third] = nodesForCoin(bitcoin) as [DaemonNode, DaemonNode, DaemonNode];

let active: DaemonNode;
let nodes: NodeSelectionService;
let snackBars: SnackBars;
let home: SampleHome;
let wallet: FakeLifecycleWallet;
let router: Router;
let onReopen: () => void;

// Leaves each test with an open sheet over a failed first node. The services are registered before
// the sheet is shown, because it looks them up in the locator as it renders.
beforeEach(async () => {
  vi.useFakeTimers();
  active = first;
  const activeNodeChanges = new BroadcastStream<DaemonNode>();
  // Only the members that these tests reach are filled in, hence the double cast. Code under test
  // that calls another one fails with a TypeError.
  nodes = {
    activeNode: () => active,
    activeNodeChanges,
    selectionSource: () => 'manual',
    fastestReachableNode: vi.fn(async () => third),
    healthyChosenNode: async () => null,
    nextNode: vi.fn(() => second),
    selectNode: vi.fn(async (node: DaemonNode) => {
      // The choice changes before the event goes out, because the sheet answers the event by
      // reading activeNode again. Only then does the wallet move.
      active = node;
      activeNodeChanges.emit(node);
      await goTo(node);
      return 'reconnected';
    }),
  } as Partial<NodeSelectionService> as NodeSelectionService;
  snackBars = new SnackBars();
  sl.registerSingleton(nodeSelectionServiceToken, nodes);
  sl.registerSingleton(snackBarsToken, snackBars);
  const session = new WalletSessionManager();
  wallet = FakeLifecycleWallet.opened(bitcoin);
  wallet.nodeUrl = first.url;
  session.begin('wallet', wallet);
  sl.registerSingleton(nodeMonitorToken, newNodeMonitor(session));
  home = new SampleHome(bitcoin);
  await tell(new FailedSyncStatus('timeout '));
  router = showRouter();
  onReopen = vi.fn();
  const sheet = { home, walletName: 'Mine', isRestoring: true, onReopen };
  // The sheet's own promise is discarded, so the setup goes on without waiting for it to settle.
  await act(async () => void showSyncDetailsSheet(router, sheet));
});
// The tree is unmounted before the locator is emptied, as a late render would look for services
// that are gone.
afterEach(() => {
  cleanup();
  sl.reset();
  vi.useRealTimers();
});

/**
 * Both sides must hear of a status: the sheet reads it from the home, while the node monitor works
 * from the session that holds the wallet.
 */
const tell = (status: SyncStatus) =>
  act(async () => {
    wallet.emit(status);
    home.change({ syncStatus: status });
  });
/**
 * Moves the wallet without touching the chosen node or the home's status. The address is set
 * before the status goes out, so that a listener already finds the new one.
 */
const goTo = async ({ url }: DaemonNode) => {
  wallet.nodeUrl = url;
  wallet.emit(ConnectingSyncStatus.instance);
};
const button = () => screen.queryByTestId('sync_details_switch_node');
/**
 * Does nothing when the button is absent. The async act also lets promises that are already
 * settled run their course before the test goes on.
 */
const tap = () => act(async () => void (button() && fireEvent.click(button() as HTMLElement)));

// The search hangs on a promise that the test resolves itself, which leaves time to look at the
// sheet between the press and the answer.
test('a wallet whose node has failed goes to the fastest other one, once', async () => {
  const probe = Promise.withResolvers<DaemonNode | null>();
  vi.mocked(nodes.fastestReachableNode).mockReturnValue(probe.promise);
  await tap();
  expect(button()?.textContent).toBe('Switching…');
  // Nobody hears what a button says that takes no press.
  expect(screen.getAllByRole('status').some(({ textContent }) => textContent === 'Switching…')).toBe(true);
  // The view gives the button no handler during a switch, so this press must not start a second
  // search. The single recorded call below proves it.
  await tap();
  await act(async () => probe.resolve(third));
  // The search is told to pass over the node that has just failed.
  expect(vi.mocked(nodes.fastestReachableNode).mock.calls).toEqual([[bitcoin, new Set([first.address])]]);
  expect(vi.mocked(nodes.selectNode).mock.calls).toEqual([[third]]);
  expect(snackBars.current?.message).toBe(`Now using ${third.label}`);
  expect(screen.getByText(third.address)).toBeDefined();
});

// Each row replaces the search and names the message that must follow. In the first, null leads to
// nextNode, which gives the second node.
test.each([
  ['none answers: the next one is taken', async () => null, `Now using ${second.label}`],
  [
    'the search fails: the button works again',
    async () => Promise.reject(new Error('no network')),
    `Couldn't switch node. Still on ${first.label}.`,
  ],
  [
    'the wallet has left the node meanwhile: its choice stands',
    async () => {
      // The wallet moves while the search is running, so the answer comes too late: the message
      // must name the second node although the third was found.
      await goTo(second);
      return third;
    },
    `Now using ${second.label}`,
  ],
])('%s', async (_, search, message) => {
  vi.mocked(nodes.fastestReachableNode).mockImplementation(search);
  await tap();
  expect(snackBars.current?.message).toBe(message);
  // A successful switch leaves the wallet connecting, a state without the button. A new failure
  // brings it back and shows that the switching label has gone.
  await tell(new FailedSyncStatus());
  expect(button()?.textContent).toBe('Try another node');
});

// A next node equal to the failed one means that the list holds no alternative, so nothing may be
// selected.
test('where there is no other node, none is chosen', async () => {
  vi.mocked(nodes.fastestReachableNode).mockResolvedValue(null);
  vi.mocked(nodes.nextNode).mockReturnValue(first);
  await tap();
  expect(snackBars.current?.message).toBe(`Couldn't switch node. Still on ${first.label}.`);
  expect(nodes.selectNode).not.toHaveBeenCalled();
});

// Here the choice stays on the first node while the wallet asks the second, so the sheet has to
// show both.
test('a wallet that has left the node of its owner names the one it asks, and leads back when that is well', async () => {
  await act(() => goTo(second));
  expect(screen.getByText(second.address)).toBeDefined();
  expect(screen.getByText('Your choice').parentElement?.textContent).toContain(first.label);
  await tell(new FailedSyncStatus());
  // With no answer from the search, the healthy chosen node must come before nextNode, which would
  // have given the second one.
  vi.mocked(nodes.fastestReachableNode).mockResolvedValue(null);
  vi.spyOn(nodes, 'healthyChosenNode').mockResolvedValue(first);
  await tap();
  expect(snackBars.current?.message).toBe(`Now using ${first.label}`);
});

test('nothing is said of a switch that ends after the sheet', async () => {
  const probe = Promise.withResolvers<DaemonNode | null>();
  vi.mocked(nodes.fastestReachableNode).mockReturnValue(probe.promise);
  await tap();
  // The sheet goes while the search is still open. The switch is carried through all the same;
  // only its message is dropped.
  await act(async () => router.pop());
  await act(async () => probe.resolve(third));
  expect(active).toBe(third);
  expect(snackBars.current).toBeNull();
});

test('it explains each status as it comes, and blames the node only for what nodes do', async () => {
  const title = () => screen.getByTestId('sync_details_title').textContent;
  expect(title()).toBe('Sync interrupted');
  expect(screen.getByText(/often fixes it\.\s+timeout$/)).toBeDefined();
  // A stopped engine is no fault of the node, so neither the button nor the advice to change nodes
  // may appear.
  await tell(new EngineStoppedSyncStatus());
  expect([title(), button()]).toEqual(['Sync interrupted', null]);
  expect(screen.queryByText(/another node/)).toBeNull();
  await tell(ConnectingSyncStatus.instance);
  expect([title(), button()]).toEqual(['Connecting to node', null]);
  // The status is still connecting, but after ten seconds without an answer the sheet has to treat
  // the node as unreachable. The fake clock makes the wait instant.
  await act(() => vi.advanceTimersByTimeAsync(10_000));
  expect([title(), button()?.textContent]).toEqual(['Sync interrupted', 'Try another node']);
  expect(screen.getByText(/The Bitcoin network can't be reached/)).toBeDefined();
  await tell(new ScanningSyncStatus(0.1, false));
  expect([title(), button()]).toEqual(['Restoring your wallet', null]);
  // Closing the home's state must take the sheet with it, leaving one route.
  await act(async () => home.close());
  expect(router.routes).toHaveLength(1);
});

// The ordinary failure from the setup offers no reopening. After the press, the single route left
// shows that the sheet closes as well as calling back.
test('a wallet whose engine has ended is opened anew on request, and no other one', async () => {
  const reopen = () => screen.queryByTestId('sync_details_reopen');
  expect(reopen()).toBeNull();
  await tell(new EngineStoppedSyncStatus());
  await act(async () => void fireEvent.click(reopen() as HTMLElement));
  expect(onReopen).toHaveBeenCalledOnce();
  expect(router.routes).toHaveLength(1);
});
