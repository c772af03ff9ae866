/*
 * Weighs the scripts loaded for the first screen and then while idle, and holds both to
 * scriptLimits. The lower bounds keep a measurement that missed the scripts from passing. App and
 * browser are ended after a failure too.
 */
import { expect, test } from 'vitest';
import { App } from './driver/app';
import { launchBrowser } from './driver/browser';
import { scriptLimits, weighScripts } from './driver/weigh_scripts';

test('neither the first screen nor what follows while idle loads more than its share of scripts', async () => {
  const browser = await launchBrowser();
  const app = await App.install(browser);
  try {
    const { firstScreen, whileIdle } = await weighScripts(app);
    expect(firstScreen).toBeGreaterThan(60); // React alone weighs as much.
    expect(firstScreen).toBeLessThanOrEqual(scriptLimits.firstScreen);
    expect(whileIdle).toBeGreaterThan(1);
    expect(whileIdle).toBeLessThanOrEqual(scriptLimits.whileIdle);
  } finally {
    await app.end();
    await browser.close();
  }
});
