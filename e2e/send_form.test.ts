/*
 * Drives the form for sending in three tests, each with its own app and a Zano wallet on a page
 * 360 pixels wide. Each enters the PIN, puts away payments and funds the wallet before it opens
 * the form, because the amounts that follow need a balance. None of them confirms a payment: they
 * stop at the review, or at the balance that the form shows.
 */
import { expect, test } from 'vitest';
import { fundAddress } from '../host/engines/zano/fund_address';
import { walletKeysOf } from '../host/engines/zano/wallet_keys';
import { enterPayee } from './driver/enter_payee';
import { readyPin } from './driver/ready_folder';
import { startApp } from './driver/start_app';

/**
 * Made from fixed bytes: the tests need a recipient, but no second app that holds its wallet.
 */
const { address: payee } = walletKeysOf(new Uint8Array(32).fill(7));

test('a recipient is saved, found again while typing, and what is pressed meanwhile is hit', async () => {
  const app = await startApp({ wallets: ['zano'], width: 360 });
  await app.enterPin(readyPin);
  await app.putAwayPayments();
  await fundAddress(app.dataFolder, await app.addressOf('Zano'), '5', 'ZANO');
  await app.key('home_send').tap();
  await app.page.getByRole('button', { name: 'Address Book' }).tap();
  await app.key('contacts_add_for_coin').tap();
  await app.key('contact_address_field').fill(payee);
  await app.key('contact_name_field').fill('Paula');
  await app.key('contact_save').tap();
  const recipient = app.key('send_recipient_row');
  await recipient.filter({ hasText: 'Paula' }).waitFor();

  // The saved contact was filled in by itself. It is cleared so that it has to be found by typing.
  await app.page.getByRole('button', { name: 'Clear recipient' }).tap();
  await recipient.tap();
  // Nothing taps the field again after the app comes back, so "pau" proves that both the text and
  // the focus outlast the background.
  await app.page.keyboard.type('pa');
  await app.background();
  await app.resume();
  await app.page.keyboard.type('u');
  const field = app.key('send_destination');
  expect(await field.inputValue()).toBe('pau');
  expect(await app.overflow()).toEqual([]);
  await app.key('send_contact_suggestions').getByText('Paula').tap();
  await recipient.filter({ hasText: 'Paula' }).waitFor();

  await recipient.tap();
  // There is nothing to review yet, so this only ends the typing.
  await app.key('send_review').tap({ force: true });
  await field.waitFor({ state: 'detached' });
  await app.key('send_asset').tap();
  await app.page.locator('[data-key^="send_asset_"]').filter({ hasText: 'ZANO' }).tap();
  await app.key('keypad_2').tap();
  // The typing is open once more, but now there is an amount to review. This time the tap on the
  // button has to count at once, and not merely end the typing.
  await recipient.tap();
  await app.key('send_review').tap();
  await app.key('send_review_amount').filter({ hasText: '2' }).waitFor();
});

test('an amount is typed on a keyboard, and Enter asks for the review alone, however long it is held', async () => {
  const app = await startApp({ wallets: ['zano'], width: 360 });
  const { keyboard } = app.page;
  await app.enterPin(readyPin);
  await app.putAwayPayments();
  await fundAddress(app.dataFolder, await app.addressOf('Zano'), '5', 'ZANO');
  await app.key('home_send').tap();
  await enterPayee(app, payee);
  await app.key('send_asset').tap();
  await app.page.locator('[data-key^="send_asset_"]').filter({ hasText: 'ZANO' }).tap();
  await app.overflow();
  // The comma stands for the decimal point: with the 5 from the keypad below, the amount becomes
  // 2.5.
  await keyboard.type('2,');
  // On a small laptop whose page is magnified by half.
  await app.page.setViewportSize({ width: 911, height: 433 });
  const seenShare = await app.key('send_amount_figure').evaluate(
    (figure) =>
      new Promise((resolve) => {
        // An observer reports once as soon as it begins to observe, so this resolves without any
        // scrolling. A ratio of 1 means that no part of the figure is cut off.
        new IntersectionObserver(([entry]) => resolve(entry?.intersectionRatio)).observe(figure);
      }),
  );
  expect(seenShare).toBe(1);
  await app.page.setViewportSize({ width: 360, height: 780 });
  await app.key('keypad_5').click();
  await app.key('send_review').and(app.page.locator(':enabled')).waitFor();
  // Holds the key for at least 20 × 30 = 600 ms, so that repeats still arrive when the review is
  // open. They must not press its button to confirm.
  for (let times = 0; times < 20; times += 1) {
    await keyboard.down('Enter'); // From the second time on it repeats itself.
    await app.page.waitForTimeout(30);
  }
  await keyboard.up('Enter');
  await app.shows('send_review_amount', '2.5');
  await app.overflow();
  expect(await app.key('send_confirm').isEnabled()).toBe(true);
});

test('what a block brings while "Send" is open can be sent from there', async () => {
  const app = await startApp({ wallets: ['zano'], width: 360 });
  await app.enterPin(readyPin);
  await app.putAwayPayments();
  const address = await app.addressOf('Zano');
  await fundAddress(app.dataFolder, address, '5', 'tdUSD');
  await app.key('home_send').tap();
  await app.text('5 available').waitFor({ timeout: 20_000 });
  // The form stays open from here on, so 5 + 2 = 7 has to appear without opening it anew.
  await fundAddress(app.dataFolder, address, '2', 'tdUSD');
  await app.configureEngine('zano', { blockTime: 1_000 });
  await app.text('7 available').waitFor();
});
