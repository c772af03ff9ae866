/*
 * Checks the conversion between ZEC and dollars both ways, with one local price server behind all
 * three service addresses. At $50 a coin the 2 ZEC received are worth $100, and $25 typed on the
 * keypad must be reviewed as 0.5 ZEC.
 */
import { test } from 'vitest';
import { fundAddress } from '../host/engines/zcash/pay_address';
import { startServer } from '../practice/servers/start_server';
import { PriceServer } from '../practice/services/price_server';
import { enterPayee } from './driver/enter_payee';
import { readyPin } from './driver/ready_folder';
import { startApp } from './driver/start_app';

const payee = 't1V9mnyk5Z5cTNMCkLbaDwSskgJZucTLdgW';

test('a wallet is worth what the price service says, and pays an amount that is typed in dollars', async () => {
  const prices = await startServer(new PriceServer());
  prices.prices.set('zcash', 50);
  const app = await startApp({
    wallets: ['zcash'],
    width: 360,
    settings: {
      COINGECKO_API_URL: prices.url,
      COINPAPRIKA_API_URL: prices.url,
      ZANO_EXPLORER_API_URL: prices.url,
    },
  });
  await app.enterPin(readyPin);
  await app.showsName('Zcash Wallet');
  await fundAddress(app.dataFolder, { address: await app.addressOf('Zcash'), amount: '2' });
  // The sheet is also the sign that the 2 ZEC have arrived, so the balance is read only after it.
  await app.key('incoming_payment_done').tap({ timeout: 30_000 });
  await app.shows('home_total_balance', '$100.00');

  await app.key('home_send').tap();
  await enterPayee(app, payee);
  // A mouse is slow, and what it presses changes meanwhile.
  await app.key('keypad_7').tap();
  await app.key('send_denom_toggle').locator('svg').hover({ force: true });
  await app.page.mouse.down();
  // Takes the 7 away between press and release. '$0' shows both that it is gone and that the press
  // still switched the field to dollars.
  await app.page.keyboard.press('Backspace');
  await app.page.mouse.up();
  await app.shows('send_amount_figure', '$0');
  await app.key('keypad_2').tap();
  await app.key('keypad_5').tap();
  await app.key('send_review').tap();
  await app.shows('send_review_amount', '0.5');
  await app.text('$25.00').waitFor();
});
