/*
 * Measures the swap form while its server offers 5,000 assets: how soon it opens, and how long a
 * digit of the amount or a letter of a search takes to be drawn. `withSwaps` runs the server and a
 * new wallet around each case. Both typing cases call `openAssets` first, because the size of the
 * catalogue matters only once it has loaded, and then report the median of times taken inside the
 * page.
 */
import type { App } from '../e2e/driver/app';
import { SwapServer } from '../practice/swaps/swap_server';
import type { Bench } from './bench';
import { median } from './median';
import { timeKeys } from './time_keys';
import { timeLastTapTo } from './time_last_tap_to';
import { withNewWallet } from './with_new_wallet';

const figure = '[data-key="swap_amount_figure"]';
const assetCount = 5_000;

export default [
  {
    name: 'Tap on "Swap" to its form',
    unit: 'ms',
    allowed: 150,
    run: () =>
      withSwaps(async (app) => {
        const time = app.page.evaluate(timeLastTapTo, figure);
        await app.key('home_swap').tap();
        return time;
      }),
  },
  {
    name: `Key of the amount, drawn beside ${assetCount} assets`,
    unit: 'ms',
    allowed: 16,
    run: () =>
      withSwaps(async (app) => {
        await openAssets(app);
        await app.key('swap_sheet_close').tap();
        // The keypad is used only after the sheet has left the page, with the catalogue loaded
        // behind it.
        await app.key('swap_asset_search').waitFor({ state: 'detached' });
        return median(await app.page.evaluate(timeKeys, figure));
      }),
  },
  {
    name: `Letter of a search through ${assetCount} assets`,
    unit: 'ms',
    allowed: 50,
    run: () =>
      withSwaps(async (app) => {
        await openAssets(app);
        return median(await app.page.evaluate(timeLetters));
      }),
  },
] satisfies Bench[];

/** Providers that swap thousands of assets. */
async function withSwaps(measure: (app: App) => Promise<number>): Promise<number> {
  const server = new SwapServer({ chains: {} });
  server.providers.currencies = Array.from({ length: assetCount }, (_, index) => ({
    code: `T${index}`,
    name: `Token ${index}`,
    networks: [{ network: 'ETH', name: 'ERC20', memoNeeded: false }],
  }));
  await server.start();
  try {
    return await withNewWallet(measure, { settings: server.settings });
  } finally {
    await server.stop();
  }
}

/** Waits until the whole catalogue is there. */
async function openAssets(app: App): Promise<void> {
  // Codes run from `T0` to `T4999`, so this row belongs to the last asset.
  const last = app.key(`swap_asset_T${assetCount - 1}:ETH`);
  await app.key('home_swap').tap();
  // `isVisible` answers at once without waiting, so each try closes the sheet and opens it anew,
  // up to 20 times.
  for (let tries = 0; tries < 20; tries += 1) {
    await app.key('swap_pick_to').tap();
    await app.key('swap_asset_search').fill(`T${assetCount - 1}`);
    if (await last.isVisible()) {
      // Emptied so that the timed letters start from an unfiltered list.
      await app.key('swap_asset_search').fill('');
      return;
    }
    await app.key('swap_sheet_close').tap();
    await app.key('swap_asset_search').waitFor({ state: 'detached' });
  }
  throw new Error('The catalogue never came');
}

/** Runs in the page. */
async function timeLetters(): Promise<number[]> {
  const { port1, port2 } = new MessageChannel();
  const times: number[] = [];
  const field = document.querySelector<HTMLInputElement>('[data-key="swap_asset_search"]');
  // A view library may put its own `value` on the element. The prototype's setter goes past it, so
  // the `input` event below is taken as a real change.
  const write = Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, 'value')?.set;
  for (const text of ['t', 'to', 'tok', 'toke', 'token', 'token ', 'token 4', 'token 49']) {
    // Begins in a frame callback, so the input is handled before that frame's layout and paint.
    await new Promise(requestAnimationFrame);
    const begin = performance.now();
    write?.call(field, text);
    field?.dispatchEvent(new Event('input', { bubbles: true }));
    // Comes after the frame's own work.
    await new Promise((resolve) => {
      port1.onmessage = resolve;
      port2.postMessage(null);
    });
    times.push(performance.now() - begin);
  }
  return times;
}
