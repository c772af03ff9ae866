/*
 * Runs the picker on a node selection service, a session manager and a node monitor, with scripted
 * probe answers, fake preferences and a reconnector that the tests steer. Time is faked, so an
 * answer arrives only when a test moves the clock. Most tests start an action, let the timers run
 * and then compare the sentence it gave with the picker's state and the recorded reconnects.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Env } from '#/config/env';
import { CoinType } from '#/core/coins/coin_type';
import { NetworkInfoImpl } from '#/core/network/network_info';
import type { DaemonNode } from '#/core/nodes/daemon_node';
import { NodeSelectionService } from '#/core/nodes/node_selection_service';
import { ScriptedNodes } from '#/core/nodes/testing/scripted_nodes';
import type { NodeMonitor } from '#/core/session/node_monitor';
import { newNodeMonitor } from '#/core/session/testing/new_node_monitor';
import { WalletSessionManager } from '#/core/session/wallet_session_manager';
import { AppLogger } from '#/core/utils/logger';
import { FailedSyncStatus, SyncedSyncStatus, type SyncStatus } from '#/core/wallet/sync_status';
import { FakeLifecycleWallet } from '#/core/wallet/testing/fake_lifecycle_wallet';
import { FakeConnectivity } from '#/platform/connectivity/fake_connectivity';
import { FakePreferences } from '#/platform/preferences/fake_preferences';
import { NodePickerCubit } from './node_picker_cubit';

const coin = CoinType.ethereum;
/**
 * This is also the order of the presets, which the list falls back to wherever two nodes rank the
 * same.
 */
const [slow, quick, dead, foreign] = ['slow.test:443', 'quick.test:443', 'dead.test:443', 'foreign.test:443'];
const own = 'own.test:8545';
const wrongNetwork = "That server is on another network, so it can't be used.";

let script: ScriptedNodes;
let preferences: FakePreferences;
let service: NodeSelectionService;
let session: WalletSessionManager;
let monitor: NodeMonitor;
let picker: NodePickerCubit;
/** Where the open wallet was led, and how that ends. */
let reconnects: string[];
/**
 * Null lets a reconnect succeed at once. A test that sets a deferred promise decides itself when
 * and how it ends.
 */
let reconnecting: PromiseWithResolvers<boolean> | null;

beforeEach(async () => {
  vi.useFakeTimers();
  AppLogger.init(() => {});
  // The presets come from this setting, so it has to be loaded before the picker reads its nodes
  // in the constructor.
  await Env.load(async () => `ETH_NODES=${slow},${quick},${dead},${foreign}`);
  preferences = new FakePreferences();
  script = new ScriptedNodes();
  script.samples.set(slow, [400]);
  script.samples.set(quick, [60]);
  // The quickest answer of all comes from the wrong network, so a ranking by latency alone would
  // put this node first.
  script.samples.set(foreign, [{ latency: 20, height: null, wrongChain: true }]);
  reconnects = [];
  reconnecting = null;
  service = new NodeSelectionService({
    preferences,
    probe: script.probe,
    networkInfo: new NetworkInfoImpl(new FakeConnectivity()),
    reconnector: {
      async reconnect({ address }) {
        reconnects.push(address);
        return reconnecting?.promise ?? true;
      },
    },
  });
  session = new WalletSessionManager();
  // The 42 can only come from the monitor, which tells its count apart from one worked out from
  // probe results.
  monitor = newNodeMonitor(session, { blocksBehind: async () => 42 });
  picker = new NodePickerCubit(coin, { service, probe: script.probe, monitor });
});

afterEach(async () => {
  picker.close();
  vi.useRealTimers();
  AppLogger.init();
  // The environment is shared by the whole module graph, so the preset nodes are taken out again.
  await Env.load(async () => '');
});

const shown = () => picker.state.orderedNodes.map(({ address }) => address);
const node = (address: string): DaemonNode =>
  picker.state.nodes.find((node) => node.address === address) ?? expect.fail(`no ${address}`);

/**
 * Takes an action that has already started. The clock must run before the await, or a probe
 * waiting on a fake timer would never finish.
 */
async function told(outcome: Promise<string | null>): Promise<string | null> {
  await vi.runAllTimersAsync();
  return outcome;
}

async function add(address: string): Promise<string | null> {
  picker.type(address);
  return told(picker.addTyped());
}

test('each answer shows at once, and those of an earlier round no more', async () => {
  script.samples.set(dead, [{ latency: 5_000, height: null }]);
  void picker.probeAll();
  expect(shown()).toEqual([slow, quick, dead, foreign]);
  // By now only quick has a usable answer. Foreign ranks last whether it has answered or not, and
  // slow and dead are still waiting.
  await vi.advanceTimersByTimeAsync(130);
  expect(shown()).toEqual([quick, slow, dead, foreign]);
  expect(picker.state.isProbing).toBe(true);

  // The first round still has answers under way, 400 ms for slow and 5,000 ms for dead. The second
  // round must end with its own answers and not be overwritten by these.
  script.samples.set(slow, [10]);
  script.samples.set(dead, []);
  void picker.probeAll();
  expect(picker.state.results.size).toBe(0);
  await vi.runAllTimersAsync();
  expect(shown()).toEqual([slow, quick, dead, foreign]);
  expect([picker.state.results.get(dead)?.latency, picker.state.isProbing]).toEqual([null, false]);
});

test('the node that the wallet asks is told from the chosen one, and judged as on the home', async () => {
  await told(picker.select(node(slow)));
  const wallet = FakeLifecycleWallet.opened(coin);
  // The wallet asks quick although slow was chosen, which is the case that activeNode and
  // nodeInUse exist to tell apart.
  wallet.nodeUrl = `https://${quick}`;
  session.begin('wallet', wallet);
  const after = async (status: SyncStatus) => {
    wallet.emit(status);
    await vi.advanceTimersByTimeAsync(500);
    const { blocksBehind, cannotSync, result } = picker.state.verdictOn(node(quick));
    return { blocksBehind, cannotSync, latency: result?.latency };
  };
  void picker.probeAll();
  // The probe reached the node in 60 ms, yet the wallet's failed sync still marks it as one that
  // cannot sync.
  expect(await after(new FailedSyncStatus())).toEqual({ blocksBehind: 0, cannotSync: true, latency: 60 });
  expect(await after(SyncedSyncStatus.instance)).toEqual({
    blocksBehind: 42,
    cannotSync: false,
    latency: 60,
  });
  expect([picker.state.activeNode.address, picker.state.nodeInUse.address]).toEqual([slow, quick]);
  // A wallet of another coin says nothing about this coin's nodes, so the node in use falls back
  // to the chosen one.
  session.begin('other', FakeLifecycleWallet.opened(CoinType.zano));
  expect(picker.state.nodeInUse.address).toBe(slow);
});

test('nodes that lack blocks are told by the others', async () => {
  script.samples.set(slow, [{ latency: 5, height: 950 }]);
  // No wallet is open here, so the count comes from comparing the heights in the results and not
  // from the monitor's 42.
  await told(picker.probeAll().then(() => null));
  expect([slow, quick].map((address) => picker.state.verdictOn(node(address)).blocksBehind)).toEqual([50, 0]);
});

test('while the wallet is led to a node nothing else can be chosen', async () => {
  reconnecting = Promise.withResolvers();
  const first = picker.select(node(quick));
  // No await is needed before this check, because select runs synchronously up to the call of the
  // service.
  expect(picker.state.switchingTo).toBe(quick);
  picker.type(own);
  const others = [picker.select(node(slow)), picker.selectAutomatic(), picker.addTyped()];
  expect(await Promise.all(others)).toEqual([null, null, null]);
  reconnecting.resolve(true);
  expect(await first).toBe(`Now using ${quick}`);
  expect(reconnects).toEqual([quick]);
  // The typed address is still there because the refused addTyped never got as far as clearing the
  // field.
  expect(picker.state).toMatchObject({ switchingTo: null, isAutomatic: false, typedAddress: own });
  expect(picker.state.activeNode.address).toBe(quick);
});

test('a wallet that does not get there stays where the screen says', async () => {
  reconnecting = Promise.withResolvers();
  const choice = picker.select(node(quick));
  reconnecting.reject(new Error('engine busy'));
  // No wallet is open, so the sentence names the service's active node, which is still the first
  // preset.
  expect(await choice).toBe(`Couldn't switch node. Still on ${slow}.`);
  expect(picker.state).toMatchObject({ switchingTo: null, isAutomatic: true });
});

test('a node on another network is refused, and a typed one does not stay', async () => {
  void picker.probeAll();
  await vi.runAllTimersAsync();
  // The finished round already knows that foreign is on another network, so the service isn't even
  // asked to select it.
  expect(await told(picker.select(node(foreign)))).toBe(wrongNetwork);
  expect(await add(foreign)).toBe(wrongNetwork);
  script.samples.set(own, [{ latency: 5, height: null, wrongChain: true }]);
  expect(await add(own)).toBe(wrongNetwork);
  expect(picker.state.typedAddress).toBe('');
  // Own is gone from the list, while foreign stays although it was typed and refused too, because
  // it is a preset.
  expect(shown()).toEqual([quick, slow, dead, foreign]);
  expect(reconnects).toEqual([]);
});

test('a typed node is used and removed again; a preset is only chosen', async () => {
  expect(await add('no address')).toBe('Enter a valid host:port (e.g. 1.2.3.4:11211)');
  expect(picker.state.typedAddress).toBe('no address');
  script.samples.set(own, [30]);
  expect(await add(` ${own} `)).toBe(`Now using ${own}`);
  // Own leads with its 30 ms, since the presets haven't been asked and rank behind any usable
  // answer.
  expect([shown()[0], picker.state.typedAddress]).toEqual([own, '']);

  expect(await add(quick)).toBe(`Now using ${quick}`);
  // Four presets and own: typing the address of a preset selects that one and adds no second row.
  expect(picker.state.nodes).toHaveLength(5);
  await add(own);
  expect(await told(picker.remove(node(own)))).toBe(`Removed ${own}`);
  expect(picker.state.isAutomatic).toBe(true);
  expect(picker.state.activeNode.address, 'the fastest takes its place').toBe(quick);
  expect(shown()).not.toContain(own);
});

test('who leaves while a typed node is being asked stays where they are', async () => {
  script.samples.set(own, [300]);
  picker.type(own);
  const addition = picker.addTyped();
  // The probe of own needs 300 ms, so the picker closes in the middle of it.
  await vi.advanceTimersByTimeAsync(100);
  picker.close();
  expect(await told(addition)).toBeNull();
  expect([reconnects, service.selectionSource(coin)]).toEqual([[], 'auto']);
  // Only the switch is given up. The address was stored before the probe began and stays in the
  // list.
  expect(service.customNodes(coin)).toHaveLength(1);
});

test('automatic mode finds the fastest node, and a disk that refuses it is told', async () => {
  await told(picker.select(node(slow)));
  const choice = picker.selectAutomatic();
  expect(picker.state).toMatchObject({ isAutomatic: true, isPickingFastest: true });
  expect(await told(choice)).toBe(`Now using ${quick}`);
  expect(picker.state.isPickingFastest).toBe(false);

  // From here on storing the choice fails, which must end in a sentence and not in a spinner that
  // keeps turning.
  vi.spyOn(preferences, 'setString').mockRejectedValue(new Error('no space'));
  expect(await told(picker.selectAutomatic())).toBe(`Couldn't switch node. Still on ${quick}.`);
  expect(picker.state.isPickingFastest).toBe(false);
});
