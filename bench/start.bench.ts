import { setTimeout as wait } from 'node:timers/promises';
import { gzipSync } from 'node:zlib';
import type { Response } from 'playwright-core';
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
        await app.page.evaluate(() => new Promise((drawn) => requestAnimationFrame(() => setTimeout(drawn))));
        return performance.now() - start;
      }),
  },
  {
    name: 'JavaScript for the first screen, compressed',
    unit: 'KB',
    allowed: 200,
    run: () =>
      withApp(async (app) => {
        const scripts: Response[] = [];
        app.page.on('response', (response) => {
          if (response.request().resourceType() === 'script') {
            scripts.push(response);
          }
        });
        await app.start();
        await app.page.waitForLoadState('networkidle');
        const sizes = await Promise.all(
          scripts.map(async (script) => gzipSync(await script.body(), { level: 9 }).length),
        );
        return sizes.reduce((sum, size) => sum + size, 0) / 1000;
      }),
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
