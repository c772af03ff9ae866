import type { App } from './app';
import { pullDown } from './pull_down';

/** Looks for the payment that has just come. */
export async function takePayment(app: App): Promise<void> {
  await app.advanceClock(3_000); // Until then the activity that was read before counts as new.
  await app.overflow(); // Waits until the page has come to rest.
  await pullDown(app);
  await app.key('incoming_payment_done').tap();
}

/** Fills in a payment, up to its review. */
export async function orderThree(app: App, ticker: string, payee: string): Promise<void> {
  await app.key('home_send').tap();
  await app.key('send_recipient_row').tap();
  await app.key('send_destination').fill(payee);
  await app.key('send_destination').press('Enter');
  await app.key('send_asset').tap();
  await app.page.locator('[data-key^="send_asset_"]').filter({ hasText: ticker }).tap();
  await app.key('keypad_3').tap();
  await app.key('send_review').tap();
}
