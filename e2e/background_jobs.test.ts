/*
 * Runs background jobs in a real browser and checks how they return, fail and end. One server and
 * one browser serve all the tests, while each test opens a page of its own and holds the imported
 * module by a handle. Callbacks given to evaluate run inside that page, so they take classes and
 * jobs from the handle and can't reach variables of the test.
 */
import type { Browser } from 'playwright-core';
import { afterAll, beforeAll, expect, onTestFinished, test } from 'vitest';
import { type HostServer, openingPath } from '../host/page/host_server';
import { launchBrowser } from './driver/browser';
import { servePage } from './driver/serve_page';

/**
 * A type alone: it gives the handle its shape without loading the page's code in Node.
 */
type JobsModule = typeof import('./background_jobs/src/page');

let server: HostServer;
let browser: Browser;

beforeAll(async () => {
  // Below this root lie jobs of its own, which workers find as they find the app's.
  [server, browser] = await Promise.all([servePage('e2e/background_jobs', 'src/page.ts'), launchBrowser()]);
});

afterAll(async () => {
  await browser.close();
  await server.close();
});

/** A page that holds the jobs and nothing else. */
async function openPage() {
  const page = await browser.newPage();
  const uncaught: Error[] = [];
  // Errors that nobody catches in the page would not fail a test by themselves, so they are
  // gathered here and compared once the page has closed.
  page.on('pageerror', (error) => uncaught.push(error));
  onTestFinished(async () => {
    await page.close();
    expect(uncaught).toEqual([]);
  });
  await page.goto(`${server.origin}${openingPath}`);
  return { page, module: await page.evaluateHandle<JobsModule>('import("/module.js")') };
}

test('a job gets plain values, gives them back, and its worker ends', async () => {
  const { page, module } = await openPage();
  const paid = await module.evaluate(async ({ WebBackgroundJobs, payJob }) => {
    const { amount, memo, fees } = await new WebBackgroundJobs().run(payJob, {
      amount: 2n ** 60n,
      memo: new Uint8Array([0, 255]),
      fees: new Map([['slow', null]]),
    });
    return [amount, [...memo], [...fees]];
  });
  // The amount is far above 2^53, where a plain number could not tell 2^60 from 2^60 + 1.
  expect(paid).toEqual([2n ** 60n + 1n, [0, 255], [['slow', null]]]);
  // Polled, because the worker may still be ending when its result has arrived.
  await expect.poll(() => page.workers()).toEqual([]);
});

test("an error keeps the job's own class and its fields", async () => {
  const { module } = await openPage();
  const refused = await module.evaluate(async ({ WebBackgroundJobs, payJob, RefusedPayment }) => {
    // 2^65 lies above the limit of 2^64 at which the job refuses.
    const payment = { amount: 2n ** 65n, memo: new Uint8Array(), fees: new Map() };
    const error = await new WebBackgroundJobs().run(payJob, payment).catch((reason) => reason);
    // The instanceof check has to run in the page, since the class exists there and not in the
    // test.
    return [error instanceof RefusedPayment, String(error), error.amount];
  });
  expect(refused).toEqual([true, 'RefusedPayment: The payment was refused.', 2n ** 65n]);
});

test('a cancelled job ends in the middle of its work', async () => {
  const { page, module } = await openPage();
  // Listening starts before the job does, so that its one message can't be missed.
  const spinning = page.waitForEvent('console');
  const run = await module.evaluateHandle(({ WebBackgroundJobs, spinJob }) => {
    const stop = new AbortController();
    const reason = new WebBackgroundJobs().run(spinJob, undefined, stop.signal).catch(String);
    return { stop, reason };
  });
  await spinning;
  expect(
    await run.evaluate(({ stop, reason }) => {
      // The job never yields, so the rejection has to come from the signal and not from the
      // worker.
      stop.abort(new Error('not needed'));
      return reason;
    }),
  ).toBe('Error: not needed');
  // The browser gives a busy worker two seconds before it ends it by force.
  await expect.poll(() => page.workers(), { timeout: 10_000 }).toEqual([]);
});

test('a worker that crashes or cannot be loaded rejects', async () => {
  const { page, module } = await openPage();
  const run = () =>
    module.evaluate(({ WebBackgroundJobs, crashJob }) =>
      new WebBackgroundJobs().run(crashJob, undefined).catch(String),
    );
  expect(await run()).toBe('JobWorkerError: Uncaught RangeError: out of memory');

  // The first run came before this route, so from here on the same job fails at loading instead of
  // at work.
  await page.route('**/job_worker*', (route) => route.abort());
  expect(await run()).toBe('JobWorkerError: The worker of "crash" could not be loaded.');
});
