/*
 * Drives two forms into a refusal and on from there without leaving them: a recovery phrase that
 * is wrong in two ways, and a payment confirmed first without a connection and then with one.
 */
import { expect, test } from 'vitest';
import { fundAddress } from '../host/engines/zano/fund_address';
import { walletKeysOf } from '../host/engines/zano/wallet_keys';
import { orderThree } from './driver/order_three';
import { restoreFrom } from './driver/phrases';
import { readyPin } from './driver/ready_folder';
import { startApp } from './driver/start_app';

/**
 * Fixed bytes give the same payee on every run.
 */
const { address: payee } = walletKeysOf(new Uint8Array(32).fill(7));

// Each refusal scrolls into sight, and has to go again.

test('a phrase can be refused, mended and refused again', async () => {
  const app = await startApp({ network: 'none', wallets: ['zano'], width: 360 });
  await app.enterPin(readyPin);
  await app.key('floating_tab_1').tap();
  await app.key('chain_row_bitcoin').tap();
  await restoreFrom(app, 'no such words');
  await app.shows('restore_error', 'must be 12, 15');
  // Twelve words satisfy the count, so the first complaint has to go and another reason must take
  // its place.
  await app.key('restore_phrase').fill('nor '.repeat(12));
  await app.key('restore_phrase').press('Escape'); // Leaves the field, not the page with all that was typed.
  expect(await app.key('restore_phrase').inputValue()).toBe('nor '.repeat(12));
  await app.key('restore_submit').tap();
  // The look-ahead takes any text except the old complaint about the count.
  await app.shows('restore_error', /^(?!.*must be 12)/);
});

test('a payment that found no connection is confirmed again', async () => {
  const app = await startApp({ wallets: ['zano'], width: 360 });
  await app.enterPin(readyPin);
  await app.putAwayPayments();
  await fundAddress(app.dataFolder, await app.addressOf('Zano'), '5', 'ZANO');
  await orderThree(app, payee, 'ZANO');
  await app.key('send_review_amount').waitFor();
  // The connection goes only once the review is open, so it is the confirmation that fails.
  await app.setNetwork('none');
  await app.key('send_confirm').tap();
  await app.key('send_review_failure').waitFor();
  await app.setNetwork('wifi');
  // The same review is confirmed again, with nothing typed anew.
  await app.key('send_confirm').tap();
  await app.text('Sent!').waitFor();
});
