/*
 * Measures the form for buying and selling: how fast a key of the amount is drawn, and how long
 * the provider's page takes to appear. `withRamp` starts a local swap server and a provider site
 * on top of it, makes an Ethereum wallet and opens the form in the given mode. The clock starts
 * only after that.
 */
import type { App } from '../e2e/driver/app';
import { continueWith, openRamp } from '../e2e/driver/ramp';
import { ProviderSite } from '../practice/ramp/provider_site';
import { rampSettings } from '../practice/ramp/ramp_settings';
import { SwapServer } from '../practice/swaps/swap_server';
import type { Bench } from './bench';
import { median } from './median';
import { timeKeys } from './time_keys';
import { timeLastTapTo } from './time_last_tap_to';
import { withApp } from './with_app';

const pin = '135790';

export default [
  {
    name: 'Key of an amount to sell, drawn',
    unit: 'ms',
    allowed: 16,
    run: () =>
      withRamp('Sell', async (app) =>
        median(await app.page.evaluate(timeKeys, '[data-key="ramp_amount_figure"]')),
      ),
  },
  {
    name: '"Continue with MoonPay" to its page',
    unit: 'ms',
    allowed: 1_000,
    run: () =>
      withRamp('Buy', async (app) => {
        // A canvas counts once its width is set and isn't 0, so an empty one doesn't end the
        // measurement.
        const time = app.page.evaluate(timeLastTapTo, 'canvas[width]:not([width="0"])');
        await continueWith(app, '100');
        return time;
      }),
  },
] satisfies Bench[];

/** Where a new Ethereum wallet buys or sells. */
async function withRamp(mode: 'Buy' | 'Sell', measure: (app: App) => Promise<number>): Promise<number> {
  const server = new SwapServer({ chains: {} });
  const site = new ProviderSite(server.ramp);
  await server.start();
  await site.start();
  // The settings are put together after both servers have started. Where names are the same, those
  // of the ramp win.
  const phone = {
    settings: { ...server.settings, ...rampSettings(null) },
    browserFlags: site.browserFlags,
  };
  try {
    return await withApp(async (app) => {
      await app.start();
      await app.key('chain_row_ethereum').tap();
      await app.key('wallets_create').tap();
      await app.choosePin(pin);
      await openRamp(app, mode);
      await app.key('ramp_continue').waitFor();
      return measure(app);
    }, phone);
  } finally {
    // The site goes first, as it was built on the server.
    await site.stop();
    await server.stop();
  }
}
