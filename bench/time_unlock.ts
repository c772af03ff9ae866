import { setTimeout as wait } from 'node:timers/promises';
import type { App } from '../e2e/driver/app';
import { timeLastTapTo } from './time_last_tap_to';

/** Nobody types faster. The app gets ready meanwhile. */
const betweenDigitsMs = 150;

/** Starts the app anew. From the last digit of the PIN to the wallet's page. */
export async function timeUnlock(app: App, pin: string): Promise<number> {
  await app.reload();
  const time = app.page.evaluate(timeLastTapTo, '[data-key="home_total_balance"]');
  for (const digit of pin) {
    await wait(betweenDigitsMs);
    await app.key(`pin_key_${digit}`).tap();
  }
  return time;
}
