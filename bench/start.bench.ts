/*
 * Measures the start of the host: the time to its first drawn screen, the weight of its scripts
 * and its memory after two seconds of rest. Every run gets its app from `withApp`, and the script
 * limits come from `scriptLimits`.
 */
import { setTimeout as wait } from 'node:timers/promises';
import { scriptLimits, weighScripts } from '../e2e/driver/weigh_scripts';
import type { Bench } from './bench';
import { withApp } from './with_app';

export default [
  {
    name: 'Start of the host to the first screen',
    unit: 'ms',
    allowed: 1000,
    run: () =>
      withApp(async (app) => {
        const start = performance.now();
        await app.start();
        // A frame callback runs before its frame is painted. The timeout set inside it comes
        // later, so the figure includes drawing that frame.
        await app.page.evaluate(() => new Promise((drawn) => requestAnimationFrame(() => setTimeout(drawn))));
        return performance.now() - start;
      }),
  },
  {
    name: 'JavaScript for the first screen, compressed',
    unit: 'KB',
    allowed: scriptLimits.firstScreen,
    run: async () => (await withApp(weighScripts)).firstScreen,
  },
  {
    name: 'JavaScript that follows it while idle',
    unit: 'KB',
    allowed: scriptLimits.whileIdle,
    run: async () => (await withApp(weighScripts)).whileIdle,
  },
  {
    name: 'Memory of the host at rest',
    unit: 'MB',
    allowed: 150,
    run: () =>
      withApp(async (app) => {
        await app.start();
        await wait(2_000);
        return app.host.memory();
      }),
  },
] satisfies Bench[];
