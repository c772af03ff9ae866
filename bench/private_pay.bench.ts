/*
 * Measures two waits in Private Pay: from the tap on its switch to the form, and from the
 * confirmation to the status of the payment. Both use a new wallet and start `timeLastTapTo` in
 * the page before the tap that counts. The payment also needs a local swap server, which
 * `withBridge` runs around the app, and funds, which `timePayment` provides first.
 */
import type { App } from '../e2e/driver/app';
import { enterAmount } from '../e2e/driver/enter_amount';
import { fundAddress } from '../host/engines/zano/fund_address';
import { LocalChain } from '../practice/bitcoin/local_chain/local_chain';
import { SwapServer } from '../practice/swaps/swap_server';
import { unheldAddress } from '../practice/swaps/unheld_address';
import type { Bench } from './bench';
import { timeLastTapTo } from './time_last_tap_to';
import { withNewWallet } from './with_new_wallet';

export default [
  {
    name: 'Tap on the shield to the form of Private Pay',
    unit: 'ms',
    allowed: 150,
    run: () =>
      withNewWallet(async (app) => {
        await app.key('home_send').tap();
        // Not awaited before the tap, as the form that it waits for appears only afterwards.
        const time = app.page.evaluate(timeLastTapTo, '[data-key="private_pay_amount_figure"]');
        await app.key('private_pay_switch').tap();
        return time;
      }),
  },
  {
    name: '"Confirm & pay" to the status of the payment',
    unit: 'ms',
    allowed: 300,
    run: () => withBridge(timePayment),
  },
] satisfies Bench[];

/** The dollar bridge, which pays out bitcoins. */
async function withBridge(measure: (app: App) => Promise<number>): Promise<number> {
  const server = new SwapServer({ chains: { bitcoin: new LocalChain() } });
  await server.start();
  try {
    return await withNewWallet(
      (app) => {
        // The data folder is known once the app exists, and the server has to follow it before a
        // payment is made.
        server.follow(app.dataFolder);
        return measure(app);
      },
      { settings: server.settings },
    );
  } finally {
    await server.stop();
  }
}

async function timePayment(app: App): Promise<number> {
  await app.putAwayPayments();
  const address = await app.addressOf('Zano');
  await fundAddress(app.dataFolder, address, '5', 'ZANO');
  await fundAddress(app.dataFolder, address, '100', 'tdUSD');
  // The form is opened only when the home shows the 100 dollars, so that the payment finds its
  // funds.
  await app.shows('home_assets', /100/, 30_000);
  await app.key('home_send').tap();
  await app.key('send_recipient_row').tap();
  await app.key('send_destination').fill(unheldAddress('BTC'));
  await enterAmount(app, '0.0005');
  // Matches the button only while it is enabled, so the tap waits until the form is ready for it.
  const press = (key: string) => app.key(key).and(app.page.locator(':enabled')).tap();
  await press('private_pay_review');
  await app.key('private_pay_confirm').waitFor();
  // Begins after the review is there, so the time for a quote and the earlier taps stay out of the
  // figure.
  const time = app.page.evaluate(timeLastTapTo, '[data-key="private_pay_status_title"]');
  await press('private_pay_confirm');
  return time;
}
