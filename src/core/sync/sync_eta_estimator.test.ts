/*
 * Feeds the estimator rows of statuses on a fake clock and checks the last estimate of each row.
 * Every `start` makes its own clock and estimator, so nothing passes from one feed to another,
 * while repeated calls of one feed continue the same sync. The three groups follow the ways in
 * which a wallet reports: heights, a bare fraction, or a detail with the heights of a scan.
 */
import { describe, expect, test } from 'vitest';
import { FakeClock } from '#/platform/clock/fake_clock';
import {
  ConnectingSyncStatus,
  FailedSyncStatus,
  ScanningSyncStatus,
  type SyncDetail,
  SyncedSyncStatus,
  SyncingSyncStatus,
  type SyncStatus,
} from '../wallet/sync_status';
import type { SyncEstimate } from './sync_estimate';
import { SyncEtaEstimator } from './sync_eta_estimator';

const nothing = { eta: null, blocksPerSec: null, displayProgress: null, elapsed: null };

/** Gives statuses to a new estimator, each some seconds after the one before. */
function start() {
  const clock = new FakeClock();
  const estimator = new SyncEtaEstimator(clock);
  return (secondsLater: number, ...statuses: readonly SyncStatus[]): SyncEstimate => {
    let estimate: SyncEstimate = nothing;
    for (const status of statuses) {
      // The clock moves before the first status too, but the sync begins with that status: three
      // statuses 5 s apart end at an elapsed time of 10 s.
      clock.advance(secondsLater * 1000);
      estimate = estimator.addSample(status);
    }
    return estimate;
  };
}

describe('heights', () => {
  const at = (current: number, from: number | null = null, target = 10_000) =>
    new SyncingSyncStatus({ current, target, from });

  test('the time left follows from at least three samples over ten seconds', () => {
    const feed = start();
    // Two samples are too few for a speed. With no `from`, the share counts from the first height
    // seen, 1000.
    expect(feed(5, at(1000), at(1500))).toEqual({ ...nothing, displayProgress: 500 / 9000, elapsed: 5000 });
    // 1000 blocks in 10 s are 100 a second, and the 8000 that are left take 80 s.
    expect(feed(5, at(2000))).toEqual({
      eta: 80_000,
      blocksPerSec: 100,
      displayProgress: 1000 / 9000,
      elapsed: 10_000,
    });
    // 30 more blocks a second over the window count by 35%.
    expect(feed(5, at(2950)).blocksPerSec).toBeCloseTo(100 + 30 * 0.35);
  });

  test('what was known is shown while the wallet connects anew', () => {
    const feed = start();
    const known = feed(5, at(1000), at(1500), at(2000));
    expect(feed(5, new ConnectingSyncStatus())).toEqual({ ...known, elapsed: 15_000 });
    // A height of 0 reaches no meter, so the held estimate is shown, just as while connecting.
    expect(feed(5, at(0))).toEqual({ ...known, elapsed: 20_000 });
    // The last measured height came at 10 s. At 40 s its estimate has run out, but the sync goes
    // on counting its time.
    expect(feed(20, new FailedSyncStatus())).toEqual({ ...nothing, elapsed: 40_000 });
  });

  test('after 30 s at one height the speed is unknown, and measured anew when it goes on', () => {
    const feed = start();
    feed(5, at(1000), at(1500), at(2000));
    const slowed = feed(29, at(2000)).blocksPerSec ?? 0;
    expect(slowed).toBeGreaterThan(0);
    expect(feed(1, at(2000))).toMatchObject({ eta: null, blocksPerSec: null });
    expect(feed(5, at(2500), at(3000))).toMatchObject({ eta: null, blocksPerSec: null });
    // 500 blocks every 5 s are 100 a second again. The speed from before the pause still weighs
    // 65%, because forgetting the samples doesn't forget the smoothed speed.
    expect(feed(5, at(3500)).blocksPerSec).toBeCloseTo(0.35 * 100 + 0.65 * slowed);
  });

  test('a height that falls starts a new measurement and keeps the last estimate meanwhile', () => {
    const feed = start();
    const { eta } = feed(5, at(4000), at(4500), at(5000));
    // Two samples after the fall give no speed yet, so these are the held values.
    expect(feed(5, at(4000), at(4500))).toMatchObject({ eta, blocksPerSec: 100 });
    expect(feed(5, at(5000)).blocksPerSec).toBeCloseTo(100);
  });

  test('the blocks that are skipped up to the start say nothing about the time', () => {
    const feed = start();
    // The heights still lie below the start at 6000: they rise by 400 a second, but that gives
    // neither a share nor a time.
    expect(feed(5, at(1000, 6000), at(3000, 6000), at(5000, 6000))).toEqual({
      eta: null,
      blocksPerSec: 400,
      displayProgress: 0,
      elapsed: 10_000,
    });
    feed(5, at(6000, 6000), at(6050, 6000));
    // 100 blocks in 10 s leave 3900 for 390 s. Had the 400 a second from before the start been
    // blended in, the speed would be 263.5.
    expect(feed(5, at(6100, 6000))).toMatchObject({
      eta: 390_000,
      blocksPerSec: 10,
      displayProgress: 0.025,
    });
  });

  test('more than 48 hours are not shown', () => {
    const target = 2_000 + 48 * 3600;
    // At one block a second exactly 172,800 blocks are left, which is the limit and still shown.
    // The next line has one block more to go.
    expect(start()(5, at(1990, 0, target), at(1995, 0, target), at(2000, 0, target)).eta).toBe(172_800_000);
    expect(start()(5, at(1989, 0, target), at(1994, 0, target), at(1999, 0, target)).eta).toBeNull();
  });

  test('a synced wallet ends the sync', () => {
    const feed = start();
    feed(5, at(1000), at(1500), at(2000));
    expect(feed(5, SyncedSyncStatus.instance)).toEqual(nothing);
    // The synced status has cleared the meter and the start time, so 2100 is the first height of a
    // new sync.
    expect(feed(5, at(2100))).toEqual({ ...nothing, displayProgress: 0, elapsed: 0 });
  });
});

describe('fractions', () => {
  const at = (fraction: number) => new ScanningSyncStatus(fraction, false);

  test('the time left needs a minute and two advances', () => {
    const feed = start();
    // The samples span a full minute, but the fraction has advanced only once.
    expect(feed(20, at(0.1), at(0.1), at(0.1), at(0.2)).eta).toBeNull();
    expect(feed(20, at(0.3))).toEqual({
      eta: 280_000,
      blocksPerSec: null,
      displayProgress: 0.3,
      elapsed: 80_000,
    });
    const early = start();
    // Here three advances are enough, but they span only 57 s.
    expect(early(19, at(0.1), at(0.2), at(0.3), at(0.4)).eta).toBeNull();
  });

  test('it is given up after three minutes without an advance', () => {
    const feed = start();
    feed(30, at(0.1), at(0.2), at(0.3));
    expect(feed(179, at(0.3)).eta).not.toBeNull();
    // The last advance is now exactly 180 s ago, which counts as stalled. The fraction itself is
    // still shown.
    expect(feed(1, at(0.3))).toMatchObject({ eta: null, displayProgress: 0.3 });
  });

  test('a fraction that falls starts over', () => {
    const feed = start();
    const { eta } = feed(30, at(0.5), at(0.6), at(0.7));
    // One advance since the fall is too few, so the held time is shown, although the fraction is
    // now much lower.
    expect(feed(30, at(0.1), at(0.2)).eta).toBe(eta);
    // Both stretches gain 0.1 in 30 s, so the blend leaves the speed as it was and the remaining
    // 0.7 takes 210 s.
    expect(feed(30, at(0.3)).eta).toBeCloseTo(210_000, -1);
  });

  test('without a fraction the last estimate stays for two minutes', () => {
    const feed = start();
    const { eta } = feed(30, at(0.1), at(0.2), at(0.3));
    // A fraction of 0 isn't measured. The estimate is held for 120 s inclusive and is gone one
    // second later.
    expect(feed(120, at(0)).eta).toBe(eta);
    expect(feed(1, at(0)).eta).toBeNull();
  });
});

describe('batches', () => {
  const detail: SyncDetail = {
    stage: 'checkingBlocks',
    downloadSpeed: 0,
    walletHeight: 0,
    daemonHeight: 10_000,
    scanStartHeight: 1000,
  };
  const at = (walletHeight: number, more: Partial<SyncDetail> = {}) =>
    new SyncingSyncStatus({ current: 1, target: 2, detail: { ...detail, walletHeight, ...more } });

  test('the speed is that of the whole scan and stays while a batch is worked on', () => {
    const feed = start();
    expect(feed(10, at(1000), at(1000))).toMatchObject({
      eta: null,
      blocksPerSec: null,
      displayProgress: 0,
    });
    // 1000 blocks in the 20 s since the first status, waiting included, are 50 a second, which
    // leaves 160 s for 8000 blocks.
    const estimate = { eta: 160_000, blocksPerSec: 50, displayProgress: 1000 / 9000 };
    expect(feed(10, at(2000))).toMatchObject(estimate);
    expect(feed(10, at(2000), at(2000))).toMatchObject(estimate);
    // 4000 blocks in 50 s: the average from the start on, not a blend with the earlier 50.
    expect(feed(10, at(5000)).blocksPerSec).toBe(80);
  });

  test.each([
    ['connecting', new ConnectingSyncStatus()],
    ['no height', at(0)],
  ])('of a scan that runs already only what is seen counts (%s)', (_, first) => {
    const feed = start();
    expect(feed(10, first, at(8000)).blocksPerSec).toBeNull();
    // Only the 100 blocks between the two heights seen count, not the 7000 that were scanned
    // before.
    expect(feed(10, at(8100)).blocksPerSec).toBe(10);
  });

  test('without a scan start it counts from the first advance', () => {
    const feed = start();
    const scanStartHeight = null;
    feed(10, at(1000, { scanStartHeight }), at(2000, { scanStartHeight }));
    // The speed counts the 500 blocks since the advance to 2000, while the share counts from 1000,
    // the first height seen.
    expect(feed(10, at(2500, { scanStartHeight }))).toMatchObject({
      blocksPerSec: 50,
      displayProgress: 1500 / 9000,
    });
  });

  test('five minutes without an advance make the speed unknown', () => {
    const feed = start();
    feed(10, at(1000), at(2000));
    const pause = Array.from({ length: 29 }, () => at(2000));
    // 29 pauses of 10 s make 290 s, just under the five minutes that the next status completes.
    expect(feed(10, ...pause).blocksPerSec).toBe(100);
    expect(feed(10, at(2000))).toMatchObject({ eta: null, blocksPerSec: null });
  });

  test('the time in which the app slept does not count', () => {
    const feed = start();
    feed(10, at(1000), at(2000));
    expect(feed(3600, at(2000)).blocksPerSec).toBe(100);
    // 200 blocks in the last 10 s give 20 a second. Spread over the hour as well, the speed would
    // be below one.
    expect(feed(10, at(2200)).blocksPerSec).toBe(20);
  });

  test('a wallet that is wound back is measured anew', () => {
    const feed = start();
    feed(10, at(1000), at(2000));
    expect(feed(10, at(500, { scanStartHeight: 500 })).blocksPerSec).toBeNull();
    // The blocks scanned before the fall don't count: 200 blocks in 10 s.
    expect(feed(10, at(700, { scanStartHeight: 500 })).blocksPerSec).toBe(20);
  });

  test('no time is told while the balance is updated', () => {
    const feed = start();
    expect(feed(10, at(1000), at(2000, { stage: 'updatingBalance' }))).toMatchObject({
      eta: null,
      blocksPerSec: 100,
    });
  });

  test('a scan shows its own fraction', () => {
    const scanning = (fraction: number) =>
      new ScanningSyncStatus(fraction, false, { ...detail, walletHeight: 2000 });
    // By its heights the share would be 1000 / 9000, but the scan's own fraction wins. A fraction
    // of 0 shows as unknown.
    expect(start()(1, scanning(0.4)).displayProgress).toBe(0.4);
    expect(start()(1, scanning(0)).displayProgress).toBeNull();
  });
});
