/*
 * Drives a `PassLoop` with fake timers and records what it tells the outside: statuses, doubts
 * about the node, and calls for a pass, another node or a dropped connection. `newLoop` wires it
 * to spies, with a pass that succeeds and a failover that names the second node unless a test
 * brings its own. `heldPasses` gives passes that stay open until resolved, for tests of what
 * happens while one runs. Since the clock moves only through `wait`, the expected counts follow
 * exactly from the period.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { CoinType } from '../../coins/coin_type';
import { SyncedSyncStatus } from '../sync_status';
import { PassLoop, type PassLoopParts } from './pass_loop';
import { SyncStatusSource } from './sync_status_source';

const synced = SyncedSyncStatus.instance;
const period = 30_000;
const [first, second, own] = ['https://first.test:1', 'https://second.test:2', 'https://own.test:3'];

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/**
 * Even with 0 ms, pending promises get to run, so this also serves to let the loop settle.
 */
const wait = (ms = 0) => vi.advanceTimersByTimeAsync(ms);
const fails = async () => {
  throw new Error('no answer');
};

function newLoop(parts: Partial<PassLoopParts> = {}) {
  const statuses = new SyncStatusSource();
  const shown: string[] = [];
  statuses.stream.listen((status) => shown.push(status.constructor.name.replace('SyncStatus', '')));
  const pass = vi.fn(parts.pass ?? (async () => synced));
  const nodeFailover = vi.fn(parts.nodeFailover ?? (async () => second));
  const dropConnection = vi.fn();
  const doubts: boolean[] = [];
  // Hears changes only: the tests count on a value that is set again to the same not being listed
  // twice.
  statuses.isNodeInDoubt.addListener(() => doubts.push(statuses.isNodeInDoubt.value));
  // The spies come after the spread, or a test's own `pass` and `nodeFailover` would replace them
  // and go unrecorded.
  const loop = new PassLoop({
    coin: CoinType.bitcoinCash,
    periodMs: period,
    nodeUrl: first,
    statuses,
    dropConnection,
    ...parts,
    pass,
    nodeFailover,
  });
  return { loop, shown, doubts, pass, nodeFailover, dropConnection };
}

/** Passes that end when the test says so. */
function heldPasses() {
  // One entry for each pass begun, so its length tells how many there were.
  const held: PromiseWithResolvers<void>[] = [];
  const pass = async () => {
    const end = Promise.withResolvers<void>();
    held.push(end);
    await end.promise;
    return synced;
  };
  return { held, pass };
}

test('the third failed pass in a row is told and leads to another node, and to none twice', async () => {
  const { loop, shown, nodeFailover } = newLoop({ pass: fails });
  loop.start();
  // Passes run at 0 and 30 s, which makes two failures: one too few to act.
  await wait(period);
  expect(shown).toEqual([]);
  await wait(period);
  expect(shown).toEqual(['Failed', 'Connecting']);
  expect(loop.nodeUrl).toBe(second);
  // The second node's count began with the pass right after the move, at 60 s, so those at 90 and
  // 120 s make it three. The failover then names the node being left, which counts as none.
  await wait(2 * period);
  expect(nodeFailover.mock.calls.map(([url, tried]) => [url, [...tried]])).toEqual([
    [first, ['first.test:1']],
    [second, ['first.test:1', 'second.test:2']],
  ]);
});

test('a failed pass raises doubts about its node, which end with one that gets on or at another node', async () => {
  const answers = [fails, async () => synced, fails, fails, fails, async () => synced];
  const { loop, doubts, shown } = newLoop({ pass: async () => answers.shift()?.() ?? synced });
  loop.start();
  await wait(period);
  expect([doubts, shown]).toEqual([[true, false], ['Synced']]);
  // Three failures raise one doubt, as it is up already after the first. The move to the other
  // node ends it.
  await wait(3 * period);
  expect(doubts).toEqual([true, false, true, false]);
});

test('a pass that gets to no end raises doubts too, unless it is overtaken', async () => {
  const { held, pass } = heldPasses();
  const { loop, doubts } = newLoop({ pass });
  loop.start();
  loop.pause();
  // As long as the loop's patience with a pass. The timer does fire, but the pause has made this
  // pass outdated, so it raises nothing.
  await wait(10_000);
  expect(doubts).toEqual([]);
  held[0]?.resolve();
  loop.resume();
  await wait(10_000);
  expect(doubts).toEqual([true]);
  held[1]?.resolve();
  await wait();
  expect(doubts).toEqual([true, false]);
});

test('without another node the wallet stays, and every further failure asks again', async () => {
  const { loop, shown, nodeFailover, dropConnection } = newLoop({
    pass: fails,
    nodeFailover: async () => null,
  });
  loop.start();
  // Passes at 0, 30, 60 and 90 s. The count of failures isn't reset when no other node is found,
  // so the third and the fourth both tell of it, and each of the four drops the connection.
  await wait(3 * period);
  expect(shown).toEqual(['Failed', 'Failed']);
  expect(nodeFailover.mock.calls.map(([, tried]) => [...tried])).toEqual([
    ['first.test:1'],
    ['first.test:1'],
  ]);
  expect(dropConnection).toHaveBeenCalledTimes(4);
});

test('a node of another chain is left at once, a pass that got on counts for nothing', async () => {
  const wrong = newLoop({ pass: fails, judge: () => 'wrong' });
  wrong.loop.start();
  await wait();
  // Cut to two, because the second node is judged wrong as well and fails at once.
  expect(wrong.shown.slice(0, 2)).toEqual(['Failed', 'Connecting']);
  const fine = newLoop({ pass: fails, judge: () => 'fine' });
  fine.loop.start();
  await wait(10 * period);
  expect(fine.shown).toEqual([]);
});

test('passes never overlap, and news during one lead to exactly one more', async () => {
  const { held, pass } = heldPasses();
  const { loop } = newLoop({ pass });
  loop.start();
  loop.request();
  loop.request();
  // The timer ticks at 30 and 60 s find a pass running and leave no mark. Only the two requests
  // do, and they share one.
  await wait(2 * period);
  expect(held).toHaveLength(1);
  held[0]?.resolve();
  await wait();
  expect(held).toHaveLength(2);
  held[1]?.resolve();
  await wait();
  expect(held).toHaveLength(2);
});

test('a burst of news leads to one pass, a second after its end', async () => {
  const { loop, pass } = newLoop();
  loop.start();
  for (let count = 0; count < 3; count++) {
    loop.requestSoon();
    await wait(500);
  }
  // The last news came at 1000 ms and it is 1500 ms now, so the pass is due at 2000 ms: not yet
  // after 499 more, but with the next one.
  await wait(499);
  expect(pass).toHaveBeenCalledTimes(1);
  await wait(1);
  expect(pass).toHaveBeenCalledTimes(2);
});

test('whoever asks for a pass gets one that began after that', async () => {
  const { held, pass } = heldPasses();
  const { loop } = newLoop({ pass });
  loop.start();
  let isDone = false;
  void loop.syncNow().then(() => {
    isDone = true;
  });
  held[0]?.resolve();
  await wait();
  // The pass that ran at the time of asking is over, but may have missed what the caller wants
  // seen, so a second one has begun.
  expect([held.length, isDone]).toEqual([2, false]);
  held[1]?.resolve();
  await wait();
  expect([held.length, isDone]).toEqual([2, true]);
});

test('a wait for the end of a pass outlasts those that are overtaken, and ends with the wallet', async () => {
  const { held, pass } = heldPasses();
  const { loop } = newLoop({ pass });
  await loop.nextEnd(); // Nothing runs.
  loop.start();
  const ended: string[] = [];
  void loop.nextEnd().then(() => ended.push('first'));
  // Overtakes the first pass, and the pause below overtakes the second. Only the third, after
  // `resume`, runs to an end that counts.
  loop.connectToNode(second);
  held[0]?.resolve();
  await wait();
  loop.pause();
  held[1]?.resolve();
  await wait(period);
  loop.resume();
  await wait();
  expect(ended).toEqual([]);
  held[2]?.resolve();
  await wait();
  expect(ended).toEqual(['first']);
  loop.request();
  void loop.nextEnd().then(() => ended.push('second'));
  // The fourth pass is never resolved: closing alone has to release who waits.
  loop.close();
  await wait();
  expect(ended).toEqual(['first', 'second']);
});

test('a failed pass ends the wait for its end', async () => {
  const { loop } = newLoop({ pass: fails });
  loop.start();
  // Without an end told on failure too, this would hang until the test times out.
  await loop.nextEnd();
});

test('a node that the user chooses during a failover stays', async () => {
  const answer = Promise.withResolvers<string>();
  const { loop, pass } = newLoop({
    pass: async () => (loop.nodeUrl === own ? synced : fails()),
    judge: () => 'wrong',
    nodeFailover: () => answer.promise,
  });
  loop.start();
  await wait();
  // Joins the failover that the failed pass began, which still waits for `answer`.
  const isSendersNodeNew = loop.failOver({ runsPass: false });
  loop.connectToNode(own);
  answer.resolve(second);
  // True although the answer came too late to be used: the wallet has left the node that failed,
  // and that is what a sender needs to know.
  expect(await isSendersNodeNew).toBe(true);
  expect(loop.nodeUrl).toBe(own);
  await wait();
  // One at the first node, one at the chosen one. The second node is never asked.
  expect(pass).toHaveBeenCalledTimes(2);
});

test.each([
  ['at another node', (loop: PassLoop) => loop.connectToNode(second), ['Connecting', 'Synced']],
  ['after a stay in the background', (loop: PassLoop) => [loop.pause(), loop.resume()], ['Synced']],
  ['for a rescan', (loop: PassLoop) => loop.restart(), ['Synced']],
])('what a pass saw before is dropped %s, and the next one follows', async (_case, overtake, statuses) => {
  const { held, pass } = heldPasses();
  const { loop, shown } = newLoop({ pass });
  loop.start();
  overtake(loop);
  held[0]?.resolve();
  await wait();
  // The first pass did succeed, but began before the change, so its status is thrown away.
  expect(shown).not.toContain('Synced');
  held[1]?.resolve();
  await wait();
  expect(shown).toEqual(statuses);
});

test('nothing runs in the background or after the end, and no failure there counts', async () => {
  const failing = Promise.withResolvers<never>();
  const { loop, shown, pass } = newLoop({ pass: () => failing.promise, judge: () => 'wrong' });
  loop.start();
  loop.pause();
  failing.reject(new Error('cut off'));
  // Waits for the cut-off pass, then returns without a new one, since the loop is paused.
  await loop.syncNow();
  await wait(3 * period);
  expect([pass.mock.calls.length, shown]).toEqual([1, []]);
  loop.close();
  loop.resume();
  loop.start();
  loop.request();
  await wait(3 * period);
  expect(pass).toHaveBeenCalledTimes(1);
});

test('builds run one after the other and beside no pass, which is made up for', async () => {
  const order: string[] = [];
  const { loop } = newLoop({
    pass: async () => {
      order.push('pass');
      return synced;
    },
  });
  const build = (name: string) =>
    loop.exclusive(async () => {
      order.push(`${name} begins`);
      await wait(period);
      order.push(`${name} ends`);
    });
  loop.start();
  // Both wait for the pass from `start`. When it ends, the first takes the loop and the second
  // goes on waiting.
  const built = Promise.all([build('a'), build('b')]);
  await wait();
  // Comes while the first build runs, so it only leaves a mark. The pass that makes up for it
  // follows the second build, not the first.
  loop.request();
  await built;
  expect(order).toEqual(['pass', 'a begins', 'a ends', 'b begins', 'b ends', 'pass']);
});

test('a sender that tries again elsewhere does so before the next pass', async () => {
  const { loop, pass } = newLoop();
  loop.start();
  await wait();
  expect(await loop.failOver({ runsPass: false })).toBe(true);
  await wait();
  // Still one pass: the next is due, but waits for the timer or a request, which leaves the sender
  // time to try first.
  expect([loop.nodeUrl, pass.mock.calls.length]).toEqual([second, 1]);
});
