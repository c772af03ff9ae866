/*
 * Measures the wait from the tap on "Review" to the amount in the review. Each run makes a Zano
 * wallet, funds it and fills in the form, and none of this is timed.
 */
import { fundAddress } from '../host/engines/zano/fund_address';
import type { Bench } from './bench';
import { timeLastTapTo } from './time_last_tap_to';
import { withApp } from './with_app';

const pin = '135790';

export default [
  {
    name: 'From "Review" to the review, practice engine',
    unit: 'ms',
    allowed: 300,
    run: timeReview,
  },
] satisfies Bench[];

function timeReview(): Promise<number> {
  return withApp(async (app) => {
    await app.start();
    await app.key('chain_row_zano').tap();
    await app.key('wallets_create').tap();
    await app.choosePin(pin);
    const address = await app.addressOf('Zano');
    await fundAddress(app.dataFolder, address, '5', 'ZANO');
    await fundAddress(app.dataFolder, address, '5', 'tdUSD');
    await app.key('home_send').tap();
    await app.key('send_recipient_row').tap();
    // The wallet pays to its own address, so no second wallet is needed.
    await app.key('send_destination').fill(address);
    await app.key('send_destination').press('Enter');
    // An amount of 3, below the 5 that each of the two assets was given.
    await app.key('keypad_3').tap();
    // Starts once the form is filled in, so that the tap on the review is the one that counts.
    const time = app.page.evaluate(timeLastTapTo, '[data-key="send_review_amount"]');
    await app.key('send_review').tap();
    return time;
  });
}
