import type { Page } from 'playwright-core';
import { App, type PhoneOptions } from '../e2e/driver/app';
import { launchBrowser } from '../e2e/driver/browser';
import { playwrightSession } from '../e2e/driver/playwright_session';

/** A new phone with the app on it, not started yet. */
export async function withApp<T>(measure: (app: App) => Promise<T>, phone?: PhoneOptions): Promise<T> {
  const browser = await launchBrowser();
  try {
    const app = await App.install(browser, phone);
    try {
      return await measure(app);
    } finally {
      await app.end();
    }
  } finally {
    await browser.close();
  }
}

/** A page that holds `window.hostLink` and nothing else. */
export function withBridge<T>(measure: (page: Page) => Promise<T>): Promise<T> {
  return withApp(async (app) => {
    await app.start();
    await app.openBridge();
    // Otherwise the browser copies every message to Playwright, which takes longer than the message itself.
    await playwrightSession(app.page).send('Network.disable');
    return measure(app.page);
  });
}
