import type { App } from '../e2e/driver/app';
import type { Bench } from './bench';
import { median } from './median';
import { timeLastTapTo } from './time_last_tap_to';
import { withApp } from './with_app';

const pin = '135790';

export default [
  {
    name: 'Tap on "Send" to its form',
    unit: 'ms',
    allowed: 150,
    run: () =>
      withWallet(async (app) => {
        const time = app.page.evaluate(timeLastTapTo, '[data-key="send_amount_figure"]');
        await app.key('home_send').tap();
        return time;
      }),
  },
  {
    name: 'Key of the amount, drawn',
    unit: 'ms',
    allowed: 16,
    run: () =>
      withWallet(async (app) => {
        await app.key('home_send').tap();
        await app.key('send_amount_figure').waitFor();
        return median(await app.page.evaluate(timeKeys));
      }),
  },
] satisfies Bench[];

function withWallet(measure: (app: App) => Promise<number>): Promise<number> {
  return withApp(async (app) => {
    await app.start();
    await app.key('chain_row_zano').tap();
    await app.key('wallets_create').tap();
    await app.choosePin(pin);
    await app
      .key('home_sync_chip')
      .filter({ hasText: /Synced|Zano/ })
      .waitFor();
    return measure(app);
  });
}

/** Runs in the page. All that a key costs until its digit is on the screen. */
async function timeKeys(): Promise<number[]> {
  const { port1, port2 } = new MessageChannel();
  const times: number[] = [];
  for (const key of [1, 2, 3, 'dot', 4, 5, 6, 'del', 'del', 7, 8]) {
    await new Promise(requestAnimationFrame);
    const begin = performance.now();
    document.querySelector<HTMLElement>(`[data-key="keypad_${key}"]`)?.click();
    // Comes after the frame's own work.
    await new Promise((resolve) => {
      port1.onmessage = resolve;
      port2.postMessage(null);
    });
    times.push(performance.now() - begin);
  }
  const shown = document.querySelector('[data-key="send_amount_figure"]')?.textContent ?? '';
  if (!shown.startsWith('123.478')) {
    throw new Error(`The keys made "${shown}"`);
  }
  return times;
}
