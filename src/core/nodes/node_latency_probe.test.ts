/*
 * Runs `NodeLatencyProbe` against scripted nodes on a fake clock, so that latencies, deadlines and
 * the moment a batch settles can be compared exactly. `nodesWith` registers the samples under each
 * node's address, `timed` drives the clock, and the script records what was asked. The last test
 * passes probe results on to `filterHealthy`.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { CoinType } from '../coins/coin_type';
import { DaemonNode } from './daemon_node';
import { filterHealthy } from './filter_healthy';
import { NodeLatencyProbe } from './node_latency_probe';
import { ScriptedNodes } from './testing/scripted_nodes';

let script: ScriptedNodes;

beforeEach(() => {
  vi.useFakeTimers();
  script = new ScriptedNodes();
});

afterEach(() => void vi.useRealTimers());

/** A node for each list of samples. */
function nodesWith(...samples: Parameters<ScriptedNodes['samples']['set']>[1][]): DaemonNode[] {
  return samples.map((each, index) => {
    const address = `node-${index}.test:443`;
    script.samples.set(address, each);
    return new DaemonNode({
      coin: CoinType.zano,
      label: address,
      address,
      scheme: 'https',
      countryCode: null,
      region: null,
    });
  });
}

/** The value, and the time that it took. */
async function timed<T>(work: Promise<T>): Promise<readonly [T, number]> {
  const start = performance.now();
  // The time is read when the work settles, not after the timers have run: a batch may settle at
  // 600 ms while a silent node keeps its timer until 3,000.
  const outcome = work.then((value) => [value, performance.now() - start] as const);
  await vi.runAllTimersAsync();
  return outcome;
}

// A first sample without an answer ends the probe, so the node is asked once and the 60 behind it
// is never seen.
test.each([
  { samples: [180, 60], latency: 60, asked: 2 },
  { samples: [60, 180], latency: 60, asked: 2 },
  { samples: [60, null], latency: 60, asked: 2 },
  { samples: [null, 60], latency: null, asked: 1 },
])('of the samples $samples counts $latency', async ({ samples, latency, asked }) => {
  const [node] = nodesWith(samples) as [DaemonNode];
  const [result] = await timed(script.probe.probe(node));
  expect(result.latencyMs).toBe(latency);
  expect(script.asked).toHaveLength(asked);
});

test('probes that could not be loaded once are loaded by the next one', async () => {
  const [node] = nodesWith([60]) as [DaemonNode];
  const load = vi.fn().mockRejectedValueOnce(new Error('offline')).mockResolvedValue({ zano: script });
  const probe = new NodeLatencyProbe(load);
  // Both probes share one pending load, so this failure costs a single call. The failed promise is
  // then forgotten, and the next probe makes the second call.
  await expect(probe.probeAll([node, node])).rejects.toThrow('offline');
  expect((await timed(probe.probe(node)))[0].latencyMs).toBe(60);
  expect(load).toHaveBeenCalledTimes(2);
});

// The first sample uses 2,900 of 3,000 ms. The second would need 200 but gets 100, so it fails and
// the first one counts.
test('the second sample has what the first left of the deadline', async () => {
  const [node] = nodesWith([2_900, 200]) as [DaemonNode];
  const [result] = await timed(script.probe.probe(node, { deadline: 3_000 }));
  expect(script.asked.map(({ deadline }) => deadline)).toEqual([3_000, 100]);
  expect(result.latencyMs).toBe(2_900);
});

// A wrong chain seen in either sample sticks; otherwise a faster second answer could make the node
// look healthy.
test('what the faster sample lacks comes from the other', async () => {
  const [node] = nodesWith([
    { latency: 80, height: 7, wrongChain: true },
    { latency: 60, height: null },
  ]) as [DaemonNode];
  const [result] = await timed(script.probe.probe(node));
  expect(result).toMatchObject({ latency: 60, height: 7, wrongChain: true, healthy: false });
});

// Each node is asked twice. The first one is in use.
test.each([
  { when: 'at once when all have answered', latencies: [20, 30, 40], settledAt: 80, count: 3 },
  { when: 'at 600 ms when enough are healthy', latencies: [20, 30, 40, null], settledAt: 600, count: 3 },
  { when: 'with all that came in time', latencies: [20, 30, 40, 290, null], settledAt: 600, count: 4 },
  { when: 'as soon as enough are healthy', latencies: [20, 30, 400, null], settledAt: 800, count: 3 },
  { when: 'with the node in use', latencies: [450, 30, 40, 50, null], settledAt: 900, count: 4 },
  { when: 'when all have ended', latencies: [20, 30, null], settledAt: 3_000, count: 3 },
])('a batch settles $when: $latencies', async ({ latencies, settledAt, count }) => {
  // One latency serves both samples, so a node is done after twice its value: 290 ends at 580,
  // just before the 600 ms mark, and 400 ends at 800. A null uses up the whole deadline.
  const nodes = nodesWith(...latencies.map((latency) => [latency]));
  // The second address matches no node in the batch. Only addresses found among the nodes are
  // waited for, so it can't hold up the result.
  const settling = script.probe.probeAll(nodes, {
    deadline: 3_000,
    settleAfterHealthy: 3,
    settleRequiresAddresses: new Set(['node-0.test:443', 'elsewhere.test:443']),
  });
  const [results, time] = await timed(settling);
  expect(time).toBe(settledAt);
  // Each row lists its silent node last, so the expected results are simply the first `count`
  // nodes, in the order given and not in the order of answers.
  expect(results.map(({ node }) => node)).toEqual(nodes.slice(0, count));
});

// The foremost height is 1,000 and the tolerance 10: 990 just stays, 989 goes. Alone, 989 is
// itself the foremost and is kept.
test('a node that lags behind is not fit for use', async () => {
  const heights = [995, 989, 1000, 990];
  const nodes = nodesWith(...heights.map((height) => [{ latency: 10, height }]));
  const [results] = await timed(script.probe.probeAll(nodes));
  expect(filterHealthy(results).map(({ height }) => height)).toEqual([995, 1000, 990]);
  expect(filterHealthy(results.slice(1, 2))).toHaveLength(1);
  expect(filterHealthy([])).toEqual([]);
});
