/*
 * Measures the form for sending in a new wallet, from the tap that opens it to its first view and
 * then for each key of the amount.
 */
import type { Bench } from './bench';
import { median } from './median';
import { timeKeys } from './time_keys';
import { timeLastTapTo } from './time_last_tap_to';
import { withNewWallet } from './with_new_wallet';

const figure = '[data-key="send_amount_figure"]';

export default [
  {
    name: 'Tap on "Send" to its form',
    unit: 'ms',
    allowed: 150,
    run: () =>
      withNewWallet(async (app) => {
        // Started before the tap and awaited after it, as the figure isn't there until the form
        // is.
        const time = app.page.evaluate(timeLastTapTo, figure);
        await app.key('home_send').tap();
        return time;
      }),
  },
  {
    name: 'Key of the amount, drawn',
    unit: 'ms',
    allowed: 16,
    run: () =>
      withNewWallet(async (app) => {
        await app.key('home_send').tap();
        // The keys are timed in an open form, so that opening it isn't part of them.
        await app.key('send_amount_figure').waitFor();
        return median(await app.page.evaluate(timeKeys, figure));
      }),
  },
] satisfies Bench[];
