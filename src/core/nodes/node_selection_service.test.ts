/*
 * Tests NodeSelectionService with scripted nodes and fake preferences, network and wallet, so that
 * latencies, write errors and races can be set exactly. The hooks give each test new fakes and a
 * new service. Calling start() again builds another service on the same preferences, which is how
 * a restart is played. Timers are fake: work that waits for a probe or a deadline moves on only
 * when a test advances the clock, mostly through finished(). The fake wallet notes its calls in
 * `reconnects` and answers through `reconnecting`, which tests swap between two calls to make them
 * overlap.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Env } from '#/config/env';
import { movedZanoHosts, retiredNodeHosts } from '#/config/preset_nodes';
import { FakeConnectivity } from '#/platform/connectivity/fake_connectivity';
import { FakePreferences } from '#/platform/preferences/fake_preferences';
import { CoinType } from '../coins/coin_type';
import { NetworkInfoImpl } from '../network/network_info';
import { AppLogger } from '../utils/logger';
import type { DaemonNode } from './daemon_node';
import { buildNodeFailover, buildNodeHealthCheck } from './node_failover';
import { nodesForCoin } from './node_presets';
import { NodeSelectionService } from './node_selection_service';
import { ScriptedNodes } from './testing/scripted_nodes';

const coin = CoinType.ethereum;
/**
 * These become the Ethereum presets in this order, so a.test:443 is the default node until a pick
 * or a choice changes it.
 */
const addresses = ['a.test:443', 'b.test:443', 'c.test:443', 'd.test:443'];
/**
 * Its address is own.test:8545: selections are stored and compared by that address, while the
 * wallet is handed the URL with its scheme.
 */
const customText = 'https://own.test:8545';

let preferences: FakePreferences;
let connectivity: FakeConnectivity;
let script: ScriptedNodes;
let service: NodeSelectionService;
let lines: string[];
/** What the open wallet was told, and how it answers. */
let reconnects: (readonly [address: string, userInitiated: boolean | undefined])[];
/**
 * Read at the moment of each reconnect call. A test can therefore set it, start a choice, and
 * replace it for the next call while the first one still waits for its own promise.
 */
let reconnecting: PromiseWithResolvers<boolean> | null;

beforeEach(async () => {
  vi.useFakeTimers();
  lines = [];
  AppLogger.init(({ level, message }) => level !== 'debug' && lines.push(message));
  // The template joins the array with commas, giving "ETH_NODES=a.test:443,b.test:443" and so on.
  // It is loaded before start(), so the service is built with these presets.
  await Env.load(async () => `ETH_NODES=${addresses}`);
  preferences = new FakePreferences();
  connectivity = new FakeConnectivity();
  script = new ScriptedNodes();
  start();
});

// The clock, the logger and Env are shared by the whole module. What a test has set there must be
// undone, or it would reach into the next one.
afterEach(async () => {
  vi.useRealTimers();
  AppLogger.init();
  await Env.load(async () => '');
});

/** As the next launch of the app would. */
function start(): void {
  // Emptied here so that, after a restart within a test, the list holds only what the new service
  // told the wallet.
  reconnects = [];
  reconnecting = null;
  service = new NodeSelectionService({
    preferences,
    probe: script.probe,
    networkInfo: new NetworkInfoImpl(connectivity),
    reconnector: {
      async reconnect({ address }, options) {
        reconnects.push([address, options?.userInitiated]);
        // Without a pending promise the wallet moves at once, which selectNode reports as
        // "reconnected".
        return reconnecting?.promise ?? true;
      },
    },
  });
}

/** One entry for each preset; null is a dead one. */
function presetsAnswerIn(...latencies: readonly (number | null)[]): void {
  // All four presets are set on each call, and a latency left out counts as dead:
  // presetsAnswerIn(10) keeps a.test alive and silences the other three.
  addresses.forEach((address, index) => {
    script.samples.set(address, [latencies[index] ?? null]);
  });
}

/**
 * The work must already be running when it is passed in. Awaiting it first would hang, because
 * nothing else moves the fake clock that its probes wait for.
 */
async function finished<T>(work: Promise<T>): Promise<T> {
  await vi.runAllTimersAsync();
  return work;
}

/**
 * Reads the raw keys and not the service, so tests see what the next launch will find. A key that
 * was never written gives null.
 */
function stored() {
  return {
    node: preferences.getString('selected_node_ethereum'),
    source: preferences.getString('selected_node_source_ethereum'),
  };
}

/**
 * Adds the node without choosing it. It throws on a text that is no address, so that a mistake in
 * a test shows here and not later as a null.
 */
async function ownNode(text = customText): Promise<DaemonNode> {
  const node = await service.addCustomNode(coin, text);
  if (!node) {
    throw new Error(`not an address: ${text}`);
  }
  return node;
}

test('the first pick stores its winner for every coin with a healthy node, the default one included', async () => {
  for (const each of CoinType.values) {
    expect(service.activeNode(each)).toEqual(nodesForCoin(each)[0]);
    // Only the default node of each coin is given an answer, and Tron's is dead. The winners are
    // thus the nodes already active, and the test shows that they are stored all the same.
    script.samples.set(service.activeNode(each).address, each === CoinType.tron ? [null] : [20]);
  }
  const picked = service.autoPickFastest();
  expect(service.pendingAutoPick).not.toBeNull();
  await finished(picked);
  expect(service.pendingAutoPick).toBeNull();
  for (const { name } of CoinType.values) {
    const address = name === 'tron' ? null : service.activeNode(CoinType.byName(name) ?? coin).address;
    expect(preferences.getString(`selected_node_${name}`)).toBe(address);
    // For Tron the address is null, and so is the expected source: a pick without a winner must
    // write neither key, which leaves the next launch free to try again.
    expect(preferences.getString(`selected_node_source_${name}`)).toBe(address && 'auto');
  }
  expect(lines).toContain('Node auto-pick: ethereum → a.test:443 (a.test:443, 20 ms).');
  expect(lines).toContain(
    'Node auto-pick (tron): no healthy preset answered; keeping tron-rpc.publicnode.com:443 and retrying next launch.',
  );
});

// The limits of a worthwhile change: 300 ms saves 120 of 420 ms and is too little, 280 ms saves
// 140 and is enough. 60 ms in place of 100 saves a larger share, 40%, but only 40 ms, so the share
// alone doesn't decide. A dead node is left for any healthy one.
test.each([
  { current: 420, other: 300, isBetter: false },
  { current: 420, other: 280, isBetter: true },
  { current: 100, other: 60, isBetter: false },
  { current: null, other: 2_000, isBetter: true },
])('$other ms in place of $current ms is worth a change: $isBetter', async ({ current, other, isBetter }) => {
  // The first pick stores a.test as the current node, the only one alive. The second pick, after
  // the restart, then has something to compare with.
  presetsAnswerIn(10);
  await finished(service.autoPickFastest());
  presetsAnswerIn(current, other);
  start();
  await finished(service.autoPickFastest());
  const address = addresses[isBetter ? 1 : 0];
  expect(service.activeNode(coin).address).toBe(address);
  expect(stored()).toEqual({ node: address, source: 'auto' });
  // A pick passes no userInitiated, hence undefined. When the node stays, the wallet must not be
  // told at all.
  expect(reconnects).toEqual(isBetter ? [[address, undefined]] : []);
});

test('a port that carriers block is left for any other, and used when there is no other', async () => {
  await Env.load(async () => 'ETH_NODES=a.test:11211,b.test:443,c.test:11211');
  // b.test has no sample yet and is dead, so c.test wins with 100 ms against 200. Once b.test
  // answers, it wins with 300 ms although it is the slowest: the port weighs more than the
  // latency.
  script.samples.set('a.test:11211', [200]).set('c.test:11211', [100]);
  start();
  await finished(service.autoPickFastest());
  expect(service.activeNode(coin).address).toBe('c.test:11211');
  script.samples.set('b.test:443', [300]);
  await finished(service.autoPickFastest());
  expect(service.activeNode(coin).address).toBe('b.test:443');
});

test('callers at the same time share one pick', async () => {
  presetsAnswerIn(10, 10, 10, 10);
  await finished(Promise.all([service.autoPickFastest(), service.selectAutomaticMode(coin)]));
  // One pick asks a node twice. Two separate picks would have sent it four requests.
  expect(script.asked.filter(({ address }) => address === addresses[0])).toHaveLength(2);
});

test.each([
  { network: 'wifi', retried: true },
  { network: 'none', retried: false },
] as const)('with network "$network" a pick without a healthy node tries again: $retried', async (given) => {
  connectivity.change(given.network);
  // 4,000 ms is beyond the first deadline of 3,000 but within the second of 6,000, so b.test can
  // be found only by the retry. Without a network there is no retry and nothing is stored.
  presetsAnswerIn(null, 4_000);
  await finished(service.autoPickFastest());
  expect(
    lines.includes('Node auto-pick (ethereum): nothing healthy within 3000 ms; retrying at 6000 ms.'),
  ).toBe(given.retried);
  expect(stored().node).toBe(given.retried ? addresses[1] : null);
});

test.each(['probes the nodes', 'moves the wallet'])('a choice made while the pick %s wins', async (phase) => {
  presetsAnswerIn(100, 10);
  const heard: string[] = [];
  service.activeNodeChanges.listen(({ address }) => heard.push(address));
  const moving = Promise.withResolvers<boolean>();
  reconnecting = phase === 'moves the wallet' ? moving : null;
  const picking = service.autoPickFastest();
  // After 10 ms b.test has just answered and a.test, at 100 ms, has not, so the pick is still
  // probing. After 5,000 ms the probes are over and the pick waits for `moving`. The count of
  // reconnects on the next line proves which phase was reached.
  await vi.advanceTimersByTimeAsync(phase === 'moves the wallet' ? 5_000 : 10);
  expect(reconnects).toHaveLength(reconnecting ? 1 : 0);

  // The wallet is still on its way to the user's node when the pick comes to its own decision.
  const choice = Promise.withResolvers<boolean>();
  // The pick keeps waiting for `moving`; only the user's choice gets this new promise. It stays
  // open until the pick has ended, so the pick must notice a choice that is not stored yet.
  reconnecting = choice;
  const choosing = service.selectNode(await ownNode());
  moving.resolve(true);
  await finished(picking);
  choice.resolve(true);
  expect(await choosing).toBe('reconnected');
  expect(reconnects.at(-1)).toEqual(['own.test:8545', true]);
  expect(service.activeNode(coin).address).toBe('own.test:8545');
  expect(stored()).toEqual({ node: 'own.test:8545', source: 'manual' });

  // With a manual choice stored, another pick does nothing. The single entry in `heard` also
  // proves that the interrupted pick never announced b.test.
  await finished(service.autoPickFastest());
  expect(heard).toEqual(['own.test:8545']);
});

test('of two choices at the same time the later one counts, also when the earlier ends last', async () => {
  const [, slow, fast] = nodesForCoin(coin) as [DaemonNode, DaemonNode, DaemonNode];
  const moving = Promise.withResolvers<boolean>();
  reconnecting = moving;
  const first = service.selectNode(slow);
  // The first call has already taken its promise, so clearing the variable lets the second choice
  // finish at once while the first still waits.
  reconnecting = null;
  expect(await service.selectNode(fast)).toBe('reconnected');
  moving.resolve(false);
  expect(await first).toBe('recorded');
  expect(service.activeNode(coin)).toEqual(fast);
  expect(stored()).toEqual({ node: fast.address, source: 'manual' });

  // Next, returning to automatic mode overtakes a choice. a.test is the only preset alive and must
  // be what remains.
  presetsAnswerIn(10);
  reconnecting = Promise.withResolvers();
  const given = service.selectNode(slow);
  const { resolve } = reconnecting;
  reconnecting = null;
  await finished(service.selectAutomaticMode(coin));
  // The wallet did reach the node, which would normally give "reconnected". But
  // selectAutomaticMode has removed the choice from beingChosen, so selectNode drops it and writes
  // nothing.
  resolve(true);
  expect(await given).toBe('recorded');
  expect(stored()).toEqual({ node: addresses[0], source: 'auto' });

  reconnecting = Promise.withResolvers();
  const failing = service.selectNode(slow);
  const { reject } = reconnecting;
  reconnecting = null;
  await service.selectNode(fast);
  // A failure that comes too late is "recorded" as well. "failed" would say that nothing has
  // changed, while the later choice has in fact taken effect.
  reject(new Error('no engine'));
  expect(await failing).toBe('recorded');
});

test('custom nodes can be added, chosen, kept over a restart and removed', async () => {
  expect(await service.addCustomNode(coin, 'nonsense')).toBeNull();
  // Presets are recognised by address alone. The preset itself comes back, whatever scheme was
  // typed, and the list of custom nodes stays empty.
  expect(await service.addCustomNode(coin, 'http://b.test:443')).toEqual(nodesForCoin(coin)[1]);
  expect(service.customNodes(coin)).toEqual([]);
  const other = await ownNode('other.test:1');
  // The tab comes back as a space. In the stored entries that the test of earlier versions reads,
  // a tab parts the label from the URL.
  const own = await service.addCustomNode(coin, customText, { label: 'Mine\tat home' });
  expect(service.activeNode(coin).address).toBe(addresses[0]);
  await service.selectNode(own as DaemonNode);

  start();
  expect(service.activeNode(coin)).toMatchObject({ url: customText, label: 'Mine at home' });
  expect(service.selectionSource(coin)).toBe('manual');
  expect(service.allNodes(coin).map(({ address }) => address)).toEqual([
    ...addresses,
    'other.test:1',
    'own.test:8545',
  ]);

  await service.removeCustomNode(coin, other);
  expect(stored()).toEqual({ node: 'own.test:8545', source: 'manual' });
  const heard: string[] = [];
  service.activeNodeChanges.listen(({ address }) => heard.push(address));
  presetsAnswerIn(500, 20);
  // Removing the active node returns the coin to its default at once, and the new pick runs on
  // without being awaited. That is why a.test is active here with nothing stored, and b.test, 480
  // ms faster, follows only after the timers have run.
  await service.removeCustomNode(coin, own as DaemonNode);
  expect(service.activeNode(coin).address).toBe(addresses[0]);
  expect(stored()).toEqual({ node: null, source: 'auto' });
  await vi.runAllTimersAsync();
  expect(heard).toEqual([addresses[0], addresses[1]]);
  expect(service.customNodes(coin)).toEqual([]);
});

test.each(['moves the wallet', 'is written'])(
  'the old node can be deleted while a choice %s',
  async (phase) => {
    const old = await ownNode('old.test:1');
    await service.selectNode(old);
    const moving = Promise.withResolvers<boolean>();
    reconnecting = moving;
    const choosing = service.selectNode(await ownNode());
    if (phase === 'is written') {
      // Taken out of the object, the method has lost its `this`, so the wrapper passes
      // `preferences` back in through call().
      const { setString } = preferences;
      // Resolves when the first write of the choice begins, not when it ends, so that the removal
      // below falls into the middle of recording it.
      const writing = new Promise<void>((resolve) => {
        preferences.setString = (key, value) => {
          resolve();
          return setString.call(preferences, key, value);
        };
      });
      moving.resolve(true);
      await writing;
    }
    await service.removeCustomNode(coin, old);
    // Releases the wallet in the first phase. In the second the promise is already settled and
    // this does nothing.
    moving.resolve(true);
    expect(await finished(choosing)).toBe('reconnected');
    expect(stored()).toEqual({ node: 'own.test:8545', source: 'manual' });
    expect(service.activeNode(coin).url).toBe(customText);
  },
);

test('the scheme of a custom node can be corrected', async () => {
  await ownNode('own.test:8545');
  // Both texts have the address own.test:8545, so the second replaces the entry of the first. The
  // restart shows that the corrected scheme was stored too.
  await service.selectNode(await ownNode());
  start();
  expect(service.activeNode(coin).url).toBe(customText);
  expect(service.customNodes(coin)).toHaveLength(1);
});

test('a choice that fails leaves everything as it was', async () => {
  presetsAnswerIn(10);
  await finished(service.autoPickFastest());
  const before = stored();
  const [, second] = nodesForCoin(coin) as [DaemonNode, DaemonNode];
  // Node and source are stored under two keys. Letting only the source fail shows that no
  // half-written choice stays behind.
  preferences.fail = (key) => (key.startsWith('selected_node_source') ? new Error('disk full') : null);
  expect(await service.selectNode(second)).toBe('failed');
  preferences.fail = () => null;
  reconnecting = Promise.withResolvers();
  // The second way to fail: the wallet rejects, so selectNode never comes to recording the choice.
  reconnecting.reject(new Error('no engine'));
  expect(await service.selectNode(second)).toBe('failed');
  expect(service.activeNode(coin).address).toBe(addresses[0]);
  expect(stored()).toEqual(before);
  expect(lines.at(-1)).toBe('Node selection failed for b.test:443; keeping a.test:443');
});

test('a full disk neither adds a node of the user nor removes the one in use', async () => {
  const own = await ownNode();
  await service.selectNode(own);
  preferences.fail = () => new Error('disk full');
  await expect(ownNode('other.test:8545')).rejects.toThrow('disk full');
  await expect(service.removeCustomNode(coin, own)).rejects.toThrow('disk full');
  preferences.fail = () => null;
  expect(service.customNodes(coin)).toEqual([own]);
  expect(stored()).toEqual({ node: own.address, source: 'manual' });
  await service.selectNode(own);
  // The list above came from memory. This one is read from the preferences, where the failed
  // removal must not have left a trace either.
  start();
  expect(service.customNodes(coin)).toEqual([own]);
});

test('a wallet whose node died gets the next one; a choice of the user is kept for later', async () => {
  // The default is dead, and c.test is the fastest of the rest with 30 ms.
  presetsAnswerIn(null, 90, 30, 60);
  const failover = buildNodeFailover(service, coin);
  expect(await finished(failover('https://a.test:443/', new Set()))).toBe('https://c.test:443');
  expect(service.activeNode(coin).address).toBe('c.test:443');
  expect(stored()).toEqual({ node: 'c.test:443', source: 'auto' });

  await service.selectNode(await ownNode());
  // With c.test tried and a.test dead, d.test wins with 60 ms against 90. The wallet gets it for
  // now, but the stored choice of the user is not overwritten.
  expect(await finished(failover(customText, new Set(['own.test:8545', 'c.test:443'])))).toBe(
    'https://d.test:443',
  );
  expect(service.activeNode(coin).address).toBe('own.test:8545');
  expect(stored()).toEqual({ node: 'own.test:8545', source: 'manual' });

  expect(await finished(failover('https://c.test:443', new Set()))).toBeNull();
  // All presets count as tried, so fastestReachableNode has nothing left to probe, and the user's
  // node has no answer scripted.
  expect(await finished(failover(customText, new Set(addresses)))).toBeNull();
});

test('a node that falls behind is left in automatic mode, and one that the user is just choosing stays', async () => {
  presetsAnswerIn(30, 90);
  await finished(service.autoPickFastest());
  script.samples.set('a.test:443', [{ latency: 30, height: 958 }]);
  // b.test, the only other preset alive, answers with the usual scripted height: 958 and the 42
  // missing blocks make 1,000.
  expect(await finished(service.blocksBehind(service.activeNode(coin)))).toBe(42);
  reconnecting = Promise.withResolvers();
  const choice = service.selectNode(await ownNode());
  // The choice is not stored yet and the source is still automatic. Only the entry in beingChosen
  // keeps this pick from moving the wallet to b.test.
  await finished(service.pickAgain(coin));
  reconnecting.resolve(true);
  expect([await choice, service.activeNode(coin).address]).toEqual(['reconnected', 'own.test:8545']);
  await finished(service.pickAgain(coin));
  expect(service.activeNode(coin).address).toBe('own.test:8545');
  await finished(service.selectAutomaticMode(coin));
  // a.test still answers in 30 ms against 90, but being 42 blocks behind rules it out.
  expect(service.activeNode(coin).address).toBe('b.test:443');
});

test('when no preset answers any more, the node that the user chose is tried again', async () => {
  const failover = buildNodeFailover(service, coin);
  // The user's node is in the set too. It is probed again all the same, since it may have
  // recovered after it was tried.
  const triedAll = new Set([...addresses, 'own.test:8545']);
  await service.selectNode(await ownNode());
  expect(await finished(failover('https://c.test:443', triedAll))).toBeNull();
  // An answer is not enough: a node on the wrong chain is not healthy, so healthyChosenNode gives
  // null.
  script.samples.set('own.test:8545', [{ latency: 30, height: null, wrongChain: true }]);
  expect(await finished(failover('https://c.test:443', triedAll))).toBeNull();
  script.samples.set('own.test:8545', [30]);
  expect(await finished(failover('https://c.test:443', triedAll))).toBe(customText);
  expect(stored()).toEqual({ node: 'own.test:8545', source: 'manual' });
});

test('a wallet leaves its dead node also when the disk is full', async () => {
  presetsAnswerIn(null, 90);
  // Recording the new node rejects, but the wallet must still get its URL. The failure ends up in
  // the log only.
  preferences.fail = () => new Error('disk full');
  expect(await finished(buildNodeFailover(service, coin)('https://a.test:443', new Set()))).toBe(
    'https://b.test:443',
  );
  expect(lines.at(-1)).toBe(
    'Node failover (ethereum): using b.test:443, which could not be recorded (Error: disk full).',
  );
});

test('a node that answers anything can be reached', async () => {
  const isReachable = buildNodeHealthCheck(service, coin);
  // Reachable means any answer at all, even from the wrong chain. The other node is too late:
  // 2,100 ms against the deadline of 2,000.
  script.samples.set('a.test:443', [{ latency: 30, height: null, wrongChain: true }]);
  script.samples.set('gone.test:80', [2_100]);
  expect(await finished(isReachable('https://a.test:443/'))).toBe(true);
  expect(await finished(isReachable('gone.test:80'))).toBe(false);
});

test('after the last preset, and after a custom node, comes the first', async () => {
  const nextOf = async (node: DaemonNode) => {
    await service.selectNode(node);
    return service.nextNode(coin).address;
  };
  const presets = nodesForCoin(coin);
  expect(await nextOf(presets[0] as DaemonNode)).toBe(addresses[1]);
  // For the last preset the index after it is 4, which is empty, so the default is used. A custom
  // node is not found, and -1 + 1 leads to the first preset as well.
  expect(await nextOf(presets[3] as DaemonNode)).toBe(addresses[0]);
  expect(await nextOf(await ownNode())).toBe(addresses[0]);
});

test('choices of earlier versions are understood', async () => {
  const zano = CoinType.zano;
  // The keys without a coin in their name are read as Zano's. The third moved host leads to the
  // third preset whatever its port, and a missing source then counts as automatic.
  await preferences.setString('selected_node', `${movedZanoHosts[2]}:11211`);
  // Two of the five survive. The entry without a label takes its address as one; the moved host,
  // the retired host and the entry with two tabs are dropped.
  await preferences.setStringList('custom_nodes', [
    'Mine\thttp://own.test:11211',
    'bare.test:443',
    `Moved\thttp://${movedZanoHosts[0]}:11211`,
    `Retired\thttp://${retiredNodeHosts[0]}:1`,
    'a\tb\tc.test:1',
  ]);
  // A retired host is given up even when the user had chosen it: the coin falls back to its
  // default and to automatic mode.
  await preferences.setString('selected_node_ethereum', `${retiredNodeHosts[0]}:443`);
  await preferences.setString('selected_node_source_ethereum', 'manual');
  // An address that is neither a preset nor known as moved or retired must be the user's own, so
  // it counts as manual even without a stored source.
  await preferences.setString('selected_node_tron', 'unlisted.test:443');
  start();
  expect(service.activeNode(zano)).toEqual(nodesForCoin(zano)[2]);
  expect(service.selectionSource(zano)).toBe('auto');
  expect(service.customNodes(zano).map(({ label, url }) => [label, url])).toEqual([
    ['Mine', 'http://own.test:11211'],
    ['bare.test:443', 'https://bare.test:443'],
  ]);
  expect(service.activeNode(coin).address).toBe(addresses[0]);
  expect(service.selectionSource(coin)).toBe('auto');
  expect(service.activeNode(CoinType.tron).url).toBe('https://unlisted.test:443');
  expect(service.selectionSource(CoinType.tron)).toBe('manual');
});

test('two seconds on mobile data alone bring a new pick', async () => {
  presetsAnswerIn(10);
  await vi.advanceTimersByTimeAsync(0);
  connectivity.change('mobile');
  // 100 ms short of the two seconds. Going back to Wi-Fi cancels the wait, so no node may have
  // been asked, however long the clock runs on.
  await vi.advanceTimersByTimeAsync(1_900);
  connectivity.change('wifi');
  await vi.runAllTimersAsync();
  expect(script.asked).toEqual([]);
  connectivity.change('mobile');
  await vi.runAllTimersAsync();
  expect(stored().node).toBe(addresses[0]);
});
