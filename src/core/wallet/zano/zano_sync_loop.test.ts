/*
 * Checks how a Zano wallet follows its engine: which sync status it shows for the engine's
 * answers, when it stores, and when it binds to the same node again or to another one. A helper
 * opens or restores a wallet and lets its first poll end at second 0; from then on the fake clock
 * drives one poll a second. The tests change what the engine or the node search answers, move the
 * clock, and read the shown statuses and the recorded calls. The steps of a test add up, so each
 * wait counts on from the one before.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Node } from '../node';
import {
  ConnectingSyncStatus,
  EngineStoppedSyncStatus,
  FailedSyncStatus,
  ScanningSyncStatus,
  SyncedSyncStatus,
  SyncingSyncStatus,
  type SyncStatus,
} from '../sync_status';
import { newZanoWallet, syncedStatus } from './testing/new_zano_wallet';

/**
 * The async variant also lets promises settle between timers. A poll awaits the engine, so a
 * synchronous jump would leave its answer unapplied.
 */
const pass = (ms: number) => vi.advanceTimersByTimeAsync(ms);

// The clock has to be fake before a wallet is made, or its polls would run in real time.
beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/**
 * Keys are tied to the real status, so a misspelt field doesn't compile, while the values stay
 * free.
 */
type Status = Partial<Record<keyof typeof syncedStatus, unknown>>;

const first = 'https://first.test:443';
const second = 'https://second.test:443';
const third = 'https://third.test:443';

/** A wallet whose first poll has ended. */
async function syncingWallet(status: Status, { restored = false, next = [] as string[] } = {}) {
  const made = newZanoWallet();
  const { engine, nodes, wallet } = made;
  // Starts from the synced status each time, not from the last one told: a field that is left out
  // goes back to its synced value.
  const tell = (changed: Status) => {
    engine.answers.getWalletStatus = { ...syncedStatus, ...changed };
  };
  // Every bind in order, with repeated ones to the same node, so a rebind shows as a second entry.
  const bound = () => engine.calls.flatMap(([name, , url]) => (name === 'reset_connection_url' ? [url] : []));
  const count = (call: string) => engine.names.filter((name) => name === call).length;
  // Has to come before the start, whose first poll already reads this answer.
  tell(status);
  nodes.next.push(...next);
  await (restored ? wallet.restore({ seed: 'a seed', passphrase: '' }) : wallet.open());
  // Listens before the sync starts, so that the status of the first poll is recorded too.
  const shown: SyncStatus[] = [];
  wallet.syncStatus.listen((value) => shown.push(value));
  await wallet.startSync();
  return { ...made, bound, count, shown, tell };
}

test.each([
  [{ wallet_state: 3 }, FailedSyncStatus],
  [{ current_daemon_height: 0 }, ConnectingSyncStatus],
  [{ current_wallet_height: 900, wallet_state: 1 }, SyncingSyncStatus],
])('the engine status %j is shown', async (status, kind) => {
  // One poll is enough for these three, unlike the synced status, which needs several looks.
  const { wallet } = await syncingWallet(status);
  expect(wallet.currentSyncStatus).toBeInstanceOf(kind);
});

test('a wallet is synced when the engine has said so three times, and is stored then', async () => {
  const { count, shown, wallet } = await syncingWallet({});
  expect(wallet.hasSyncedThisSession).toBe(false);
  await pass(2_000);
  // One entry for each poll, at 0, 1 and 2 s. The engine said "synced" each time, but only the
  // third look is believed.
  expect(shown.map((status) => status.constructor)).toEqual([
    ScanningSyncStatus,
    ScanningSyncStatus,
    SyncedSyncStatus,
  ]);
  await pass(10_000);
  // The store comes with the change to synced, so the ten later synced polls add none.
  expect(count('store')).toBe(1);
  await wallet.pauseSync();
  expect(count('store')).toBe(2);
  await pass(10_000);
  await wallet.close();
  // Closing stores only what the pause did not, so the count stays at 2.
  expect(count('store')).toBe(2);
  // The poll at the start and twelve in 12 s. The 10 s after the pause add none.
  expect(count('getWalletStatus')).toBe(13);
});

test('an engine that stays in its long refresh at the end of the chain is believed after a while', async () => {
  const { wallet } = await syncingWallet({ current_wallet_height: 999, is_in_long_refresh: true });
  await pass(10_000);
  expect(wallet.currentSyncStatus).toMatchObject({ fraction: 1, detail: { stage: 'updatingBalance' } });
  await pass(1_000);
  expect(wallet.currentSyncStatus).toBe(SyncedSyncStatus.instance);
});

test('an idle engine near the end of the chain is done, unless a restore is pending', async () => {
  const idle = { current_wallet_height: 900 };
  // Both wallets share the fake clock, so a single wait takes them equally far.
  const opened = await syncingWallet(idle);
  const restored = await syncingWallet(idle, { restored: true });
  await pass(5_000);
  expect(opened.wallet.currentSyncStatus).toBe(SyncedSyncStatus.instance);
  expect(restored.wallet.isRestoreScanActive).toBe(true);
});

test('the scan of a restore never seems to go back, nor to be complete', async () => {
  const scan = { current_wallet_height: 400, wallet_state: 1, sync_speed: 9, progress: 85 };
  const { shown, tell } = await syncingWallet(scan, { restored: true });
  // A drop from 85 to 82 is shown as 0.85 still, and 100 as 0.99, because the scan has not ended.
  for (const progress of [82, 100]) {
    tell({ ...scan, progress });
    await pass(1_000);
  }
  // The first entry was there before any poll had answered, so it is left out.
  expect(shown.slice(1)).toMatchObject(
    [0.85, 0.85, 0.99].map((fraction) => ({ fraction, approximate: true, detail: { downloadSpeed: 9 } })),
  );
});

test('where a scan began is derived from the progress in its middle', async () => {
  const scan = { current_wallet_height: 600, wallet_state: 1, sync_speed: 9, progress: 9 };
  const { shown, tell } = await syncingWallet(scan);
  // At 50 % the height 600 lies halfway between the start and the tip, so with a tip at 1000 the
  // scan began at 200. The 9 % before was too early to tell, hence the null.
  tell({ ...scan, progress: 50 });
  await pass(1_000);
  // 700 at 81 % would give another start, but the 200 found before is kept. The height has moved
  // now, so the stage changes, and 600 is where that began.
  tell({ ...scan, current_wallet_height: 700, progress: 81 });
  await pass(1_000);
  expect(shown).toMatchObject([
    { from: null, detail: { stage: 'gettingBlocks' } },
    { from: 200, detail: { stage: 'gettingBlocks' } },
    { from: 200, detail: { stage: 'checkingBlocks', scanStartHeight: 600 } },
  ]);
});

test('a status that was asked for before the wallet went to another node is dropped', async () => {
  const { engine, tell, wallet } = await syncingWallet({});
  // This poll leaves at 1 s and stays unanswered while the wallet goes to the other node.
  const late = engine.holdNext('getWalletStatus');
  await pass(1_000);
  const binding = engine.holdNext('reset_connection_url');
  const connecting = wallet.connectToNode(new Node({ address: second, state: 'disconnected' }));
  tell({ wallet_state: 3 });
  late.resolve();
  // The late answer would show a failure. It is dropped, and the polls that fall due during the
  // bind ask nothing.
  await pass(3_000);
  expect(wallet.currentSyncStatus).toBeInstanceOf(ConnectingSyncStatus);
  binding.resolve();
  await connecting;
  expect(wallet.currentSyncStatus).toBeInstanceOf(ConnectingSyncStatus);
});

test('a sync that starts while the wallet goes to a chosen node stays there', async () => {
  const { engine, wallet } = newZanoWallet();
  await wallet.restore({ seed: 'a seed', passphrase: '' });
  const binding = engine.holdNext('reset_connection_url');
  const connecting = wallet.connectToNode(new Node({ address: second, state: 'disconnected' }));
  // The start waits for the bind under way and then finds the wallet bound. Without that wait it
  // would bind to the first node as well.
  const starting = wallet.startSync();
  await pass(1_000);
  binding.resolve();
  await Promise.all([connecting, starting]);
  expect(engine.calls.filter(([name]) => name === 'reset_connection_url')).toHaveLength(1);
  expect(engine.names).toContain('run_wallet');
});

test('failing reads lead to other nodes twice, and then they are shown', async () => {
  const { bound, engine, wallet } = await syncingWallet({}, { next: [second, third] });
  await pass(2_000);
  // Sixteen failures cover the polls from 3 to 18 s.
  engine.failNext('getWalletStatus', new Error('a fault'), 16);
  await pass(4_000);
  // Four reads have failed by 6 s; the fifth, at 7 s, makes the wallet move.
  expect(bound()).toEqual([first]);
  await pass(1_000);
  expect(bound()).toEqual([first, second]);
  await pass(9_000);
  expect(bound()).toEqual([first, second, third]);
  // While other nodes are still being tried, the failures go to the log and the last status stays.
  expect(wallet.currentSyncStatus).toBe(SyncedSyncStatus.instance);
  // The fifteenth failure, at 17 s, is the first one shown.
  await pass(1_000);
  expect(wallet.currentSyncStatus).toMatchObject({
    lastError: 'Something went wrong while the wallet was syncing.',
  });
  // The read at 18 s is the last to fail, and the one at 19 s clears the failure.
  await pass(2_000);
  expect(wallet.currentSyncStatus).not.toBeInstanceOf(FailedSyncStatus);
});

test('an engine that has ended is told at once, and no other node hides it', async () => {
  const { engine, wallet } = await syncingWallet({});
  engine.engines.processes[0]?.crash();
  await pass(1_000);
  expect(wallet.currentSyncStatus).toBeInstanceOf(EngineStoppedSyncStatus);
  // Either call may reject on a dead engine. Only the status that remains matters here.
  await wallet.connectToNode(new Node({ address: second, state: 'disconnected' })).catch(() => {});
  await wallet.startSync().catch(() => {});
  await pass(1_000);
  expect(wallet.currentSyncStatus).toBeInstanceOf(EngineStoppedSyncStatus);
});

test('a scan without progress goes to another node after a minute, and to the first again when it got on', async () => {
  const stalled = { current_wallet_height: 500, wallet_state: 1 };
  const { bound, nodes, tell } = await syncingWallet(stalled, { next: [second, third, first] });
  await pass(59_000);
  expect(bound()).toEqual([first]);
  await pass(1_000);
  expect(bound()).toEqual([first, second]);
  await pass(61_000);
  expect(bound()).toEqual([first, second, third]);
  await pass(1_000);
  tell({ ...stalled, current_wallet_height: 501 });
  await pass(61_000);
  expect(bound().at(-1)).toBe(first);
  // The block gained on the third node makes the search forget the earlier ones, so the last list
  // holds only the current node and the first may be chosen again.
  expect(nodes.tried).toEqual([
    ['first.test:443'],
    ['first.test:443', 'second.test:443'],
    ['third.test:443'],
  ]);
});

test('a lost daemon is bound again twice before the wallet leaves it', async () => {
  const lost = { current_wallet_height: 500, wallet_state: 1, is_daemon_connected: false };
  const { bound, count } = await syncingWallet(lost, { next: [second] });
  await pass(8_000);
  expect(bound()).toEqual([first, first]);
  await pass(8_000);
  expect(bound()).toEqual([first, first, first]);
  await pass(8_000);
  expect(bound()).toEqual([first, first, first, second]);
  // One run at the start and one after each of the three later binds, since the refresh loop has
  // to be started anew for a bind.
  expect(count('run_wallet')).toBe(4);
});

test('a synced wallet whose daemon stays lost says so and looks for another node', async () => {
  const { bound, nodes, tell, wallet } = await syncingWallet({}, { next: [second] });
  await pass(2_000);
  tell({ is_daemon_connected: false });
  await pass(7_000);
  expect(wallet.currentSyncStatus).toBe(SyncedSyncStatus.instance);
  // Until now the node itself answered, which kept the synced status in place.
  nodes.isReachable = async () => false;
  await pass(1_000);
  expect(wallet.currentSyncStatus).toBeInstanceOf(ConnectingSyncStatus);
  await pass(7_000);
  expect(bound()).toEqual([first, second]);
  tell({});
  // A single good answer is enough here.
  await pass(1_000);
  expect(wallet.currentSyncStatus).toBe(SyncedSyncStatus.instance);
});

test.each([
  { state: 'connecting', answers: [true, true, false], leftAfter: 37 },
  { state: 'connecting', answers: [], leftAfter: 89 },
  { state: 'reading', answers: [true, false], leftAfter: 23 },
])('a node that seems dead while $state is asked itself, and left after $leftAfter s', async (node) => {
  const dead = {
    is_daemon_connected: false,
    ...(node.state === 'connecting'
      ? { current_daemon_height: 0 }
      : { current_wallet_height: 500, is_in_long_refresh: true }),
  };
  const { bound, nodes } = await syncingWallet(dead, { next: [second] });
  // Answers are used up in order, and then the node counts as reachable. The ?? keeps a false,
  // which is an answer too.
  const asked = vi.fn(async () => node.answers.shift() ?? true);
  nodes.isReachable = asked;
  await pass(6_999);
  expect(asked).not.toHaveBeenCalled();
  // Together with the 6,999 ms before, this stops 1 ms short of the poll at which the wallet
  // leaves: for 37 s, at 36,999 ms.
  await pass(node.leftAfter * 1_000 - 7_000);
  expect(bound()).toEqual([first]);
  await pass(1);
  expect(bound()).toEqual([first, second]);
});

test('without another node the wallet stays, and may go anywhere later', async () => {
  const { bound, nodes } = await syncingWallet({ current_wallet_height: 500, wallet_state: 1 });
  // The same host and port in another spelling is no other node, so the wallet binds again to the
  // address it had.
  nodes.next.push('http://first.test:443/');
  await pass(121_000);
  expect(bound()).toEqual([first, first, first]);
  expect(nodes.tried).toEqual([['first.test:443'], ['first.test:443']]);
});

test('a node that the user chose is kept, though a search for another one ends later', async () => {
  const stalled = { current_wallet_height: 500, wallet_state: 1 };
  const { bound, nodes, wallet } = await syncingWallet(stalled);
  // Keeps the search open, so that the user's choice falls in the middle of it.
  const search = Promise.withResolvers<string>();
  nodes.next.push(search.promise);
  await pass(60_000);
  expect(nodes.tried).toHaveLength(1);
  await wallet.connectToNode(new Node({ address: second, state: 'disconnected' }));
  search.resolve(third);
  await pass(1_000);
  expect(bound()).toEqual([first, second]);
});

test('a new wallet that never leaves height 0 gets help, and is given up when none avails', async () => {
  const { bound, count, wallet } = await syncingWallet(
    { current_wallet_height: 0, progress: 0 },
    { next: [second] },
  );
  await pass(23_000);
  // The first run and three more on the same node come before the move to another one at 24 s.
  expect(count('run_wallet')).toBe(4);
  expect(bound()).toEqual([first]);
  await pass(1_000);
  expect(bound()).toEqual([first, second]);
  await pass(4_000);
  expect(wallet.currentSyncStatus).toBeInstanceOf(SyncingSyncStatus);
  await pass(1_000);
  expect(wallet.currentSyncStatus).toMatchObject({
    lastError: "This wallet's local data cannot be synced and must be restored from your recovery seed.",
  });
});

test.each([
  { state: 'connecting', dead: { current_daemon_height: 0 } },
  { state: 'syncing', dead: { wallet_state: 1 } },
  { state: 'failing', dead: null },
])('a restored wallet leaves its first node only when that does not answer: $state', async ({ dead }) => {
  const lost = { ...dead, current_wallet_height: 0, is_daemon_connected: false, progress: 0 };
  const { bound, engine, nodes } = await syncingWallet(lost, { restored: true, next: [second] });
  // Set after the first poll, which still succeeded. A thousand failures outlast the 216 s of this
  // test.
  if (!dead) {
    engine.failNext('getWalletStatus', new Error('a fault'), 1_000);
  }
  await pass(200_000);
  expect(bound()).toEqual([first]);
  nodes.isReachable = async () => false;
  await pass(16_000);
  // Only the first two binds count, as an unreachable node may lead to more moves within these 16
  // s.
  expect(bound().slice(0, 2)).toEqual([first, second]);
});

test('a restored wallet has ten minutes to leave height 0', async () => {
  const { bound, count, files, wallet } = await syncingWallet(
    { current_wallet_height: 0, progress: 0 },
    { restored: true },
  );
  await pass(598_000);
  expect(wallet.isRestoreScanActive).toBe(true);
  expect(wallet.currentSyncStatus).toBeInstanceOf(ScanningSyncStatus);
  // The first run and 74 more in 598 s, about one every 8 s, all without leaving the node.
  expect([bound(), count('run_wallet')]).toEqual([[first], 75]);
  await pass(1_000);
  expect(wallet.currentSyncStatus).toBeInstanceOf(FailedSyncStatus);
  // The mark of the unfinished restore goes with the failure, so the scan no longer counts as
  // pending.
  expect(await files.exists('/support/wallet_zano_1.scan-pending')).toBe(false);
  await pass(60_000);
  expect(wallet.currentSyncStatus).toBeInstanceOf(FailedSyncStatus);
});
