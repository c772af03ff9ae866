import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';
import type { Browser } from 'playwright-core';
import { build, mergeConfig } from 'vite';
import { afterAll, beforeAll, expect, onTestFinished, test } from 'vitest';
import { openingPath, startHostServer } from '../host/host_server';
import type { HostServiceTable } from '../host/host_service';
import { openPageFiles } from '../host/page_files';
import appConfig from '../vite.config';
import { launchBrowser } from './driver/browser';

type PageModule = typeof import('./background_jobs/src/page');

let folder: string;
let browser: Browser;

beforeAll(async () => {
  folder = await mkdtemp(join(tmpdir(), 'wallet-jobs-'));
  await build(
    mergeConfig(appConfig, {
      configFile: false,
      logLevel: 'warn',
      // Below this root lie jobs of its own, which workers find as they find the app's.
      root: fileURLToPath(new URL('./background_jobs', import.meta.url)),
      publicDir: false,
      build: {
        outDir: folder,
        rolldownOptions: {
          input: { page: 'src/page.ts' },
          preserveEntrySignatures: 'strict',
          output: { entryFileNames: '[name].js' },
        },
      },
    }),
  );
  browser = await launchBrowser();
});

afterAll(async () => {
  await browser.close();
  await rm(folder, { recursive: true });
});

/** A page under the host's own content policy that holds the jobs and nothing else. */
async function openPage() {
  const server = await startHostServer({
    port: 0,
    secret: '',
    page: await openPageFiles(folder),
    services: {} as HostServiceTable,
    log: console,
  });
  const page = await browser.newPage();
  const uncaught: Error[] = [];
  page.on('pageerror', (error) => uncaught.push(error));
  onTestFinished(async () => {
    await page.close();
    await server.close();
    expect(uncaught).toEqual([]);
  });
  await page.goto(`${server.origin}${openingPath}`);
  return { page, module: await page.evaluateHandle<PageModule>('import("/page.js")') };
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
  expect(paid).toEqual([2n ** 60n + 1n, [0, 255], [['slow', null]]]);
  await expect.poll(() => page.workers()).toEqual([]);
});

test("an error keeps the job's own class and its fields", async () => {
  const { module } = await openPage();
  const refused = await module.evaluate(async ({ WebBackgroundJobs, payJob, RefusedPayment }) => {
    const payment = { amount: 2n ** 65n, memo: new Uint8Array(), fees: new Map() };
    const error = await new WebBackgroundJobs().run(payJob, payment).catch((reason) => reason);
    return [error instanceof RefusedPayment, String(error), error.amount];
  });
  expect(refused).toEqual([true, 'RefusedPayment: The payment was refused.', 2n ** 65n]);
});

test('a cancelled job ends in the middle of its work', async () => {
  const { page, module } = await openPage();
  const spinning = page.waitForEvent('console');
  const run = await module.evaluateHandle(({ WebBackgroundJobs, spinJob }) => {
    const stop = new AbortController();
    const reason = new WebBackgroundJobs().run(spinJob, undefined, stop.signal).catch(String);
    return { stop, reason };
  });
  await spinning;
  expect(
    await run.evaluate(({ stop, reason }) => {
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

  await page.route('**/job_worker*', (route) => route.abort());
  expect(await run()).toBe('JobWorkerError: The worker of "crash" could not be loaded.');
});
