import type { Browser } from 'playwright-core';
import { afterAll, onTestFinished } from 'vitest';
import type { CoinName } from '#/core/coins/coin_type';
import { App, type PhoneOptions } from './app';
import { type BrowserOptions, launchBrowser } from './browser';
import { copyReadyWallets } from './ready_folder';
import { reportFailure } from './report_failure';

/** One browser serves a test file; only another camera needs another one. */
const browsers = new Map<string | undefined, Promise<Browser>>();

afterAll(async () => {
  for (const browser of browsers.values()) {
    await (await browser).close();
  }
});

export interface StartOptions extends PhoneOptions, BrowserOptions {
  /** It has wallets of these coins already, the last one chosen, behind `readyPin`. */
  readonly wallets?: readonly CoinName[];
}

/**
 * Opens the app on a new phone for the running test. The test's end closes it, and fails when a process stays or
 * the page had an error that the test did not expect. A failed test leaves a picture and the log.
 */
export async function startApp(options: StartOptions = {}): Promise<App> {
  const browser = browsers.get(options.camera) ?? launchBrowser(options);
  browsers.set(options.camera, browser);
  const app = await App.install(await browser, options);

  onTestFinished(async ({ task }) => {
    const errors = app.unexpectedErrors;
    try {
      if (errors.length > 0 || task.result?.state === 'fail') {
        await reportFailure(task, app);
      }
    } finally {
      await app.end();
    }
    if (errors.length > 0) {
      throw new Error(`The page had errors that the test did not expect:\n${errors.join('\n')}`);
    }
  });
  if (options.wallets) {
    await copyReadyWallets(await browser, options.wallets, app.dataFolder);
  }
  await app.start();
  return app;
}
