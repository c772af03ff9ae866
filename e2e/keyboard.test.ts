/*
 * Drives the app by key presses and checks three things: that what has the focus can be seen, that
 * leaving a field keeps its text and the place in the tab order, and that keys pass properly
 * between the app and a web page opened in it. Views are mostly told apart by their data-key,
 * which the focus helpers read from the live document. Keys are sent without waiting for the app,
 * so the checks after them poll or wait until the page has come to rest.
 */
import { expect, test } from 'vitest';
import { fundAddress } from '../host/engines/zano/fund_address';
import { walletKeysOf } from '../host/engines/zano/wallet_keys';
import { addMoneroContact } from './driver/add_monero_contact';
import type { App } from './driver/app';
import { backToHome } from './driver/back_to_home';
import { openNewBackupFile } from './driver/backup_file';
import { readyPin } from './driver/ready_folder';
import { serveSite } from './driver/serve_site';
import { startApp } from './driver/start_app';
import { startFundedZano } from './driver/start_funded_zano';
import { leavePage, visit } from './driver/visit';

const site = serveSite();

/** Where the keyboard is, and whether all of that shows, with the ring around it. */
async function focusOf({ page }: App): Promise<{ readonly name: string; readonly isSeen: boolean }> {
  return page.evaluate(async () => {
    // The first callback runs before a paint and the second in the frame after it, so what the key
    // press changed is laid out before it is measured.
    await new Promise((drawn) => requestAnimationFrame(() => requestAnimationFrame(drawn)));
    const focused = document.activeElement as HTMLElement;
    const { left, right, top, bottom } = focused.getBoundingClientRect();
    // Two opposite points, 12 px inward, since the outermost corner of a rounded view isn't part
    // of it. A view from 0,0 to 100,40 is probed at 12,12 and 88,28. Outside the window
    // elementFromPoint answers null, which no element contains, so a view that is scrolled away
    // counts as hidden.
    const corners = [
      [left + 12, top + 12],
      [right - 12, bottom - 12],
    ] as const;
    const { outlineOffset, outlineStyle, outlineWidth } = getComputedStyle(focused);
    // How far the ring goes beyond the view: an offset of 2px and a width of 3px give 5.
    // parseFloat drops the unit.
    const reach = Number.parseFloat(outlineOffset) + Number.parseFloat(outlineWidth);
    let frame = focused.parentElement;
    // Climbs to the nearest ancestor that clips what it holds, as that is where a ring would be
    // cut. If there is none, frame ends as null and the ring counts as whole.
    while (frame && !/clip|hidden/.test(getComputedStyle(frame).overflow)) {
      frame = frame.parentElement;
    }
    const edges = frame?.getBoundingClientRect();
    const isRingCut = edges && left - reach < edges.left && right + reach > edges.right;
    return {
      name: focused.dataset.key ?? focused.textContent,
      isSeen:
        (outlineStyle === 'none' || !isRingCut) &&
        corners.every(([x, y]) => focused.contains(document.elementFromPoint(x, y))),
    };
  });
}

/** Presses Tab until the last of these has the focus, and names all on the way that don't show. */
async function hiddenBefore(app: App, last: string): Promise<string[]> {
  await app.overflow(); // Waits until the page has come to rest.
  const hidden: string[] = [];
  // The bound ends the search when the focus goes round in a circle without meeting the name.
  for (let presses = 0; presses < 60; presses += 1) {
    await app.page.keyboard.press('Tab');
    const { name, isSeen } = await focusOf(app);
    if (!isSeen) {
      hidden.push(name);
    }
    // Comes after the check above, so the last view is reported as well if it is hidden itself.
    if (name === last) {
      return hidden;
    }
  }
  throw new Error(`Tab doesn't lead to "${last}".`);
}

test('what the keyboard leads to shows: below a tab bar, at the side, and after a move', async () => {
  const { app, address } = await startFundedZano();
  const { keyboard } = app.page;
  for (const amount of ['1', '2', '3', '4']) {
    await fundAddress(app.dataFolder, address, amount, 'ZANO');
  }
  const payments = app.page.locator('[data-route="home"] [data-key^="tx_row_"]');
  // nth counts from zero, so this waits for a fifth row: the four payments above need one that was
  // there before them.
  await payments.nth(4).waitFor({ timeout: 20_000 });
  await app.reload(); // So that none of them is news.
  await app.enterPin(readyPin);
  await payments.nth(4).waitFor();
  expect(await hiddenBefore(app, 'floating_tab_0')).toEqual([]);

  await app.key('home_header_settings').tap();
  const bottomOf = (key: string) => app.key(key).evaluate((view) => view.getBoundingClientRect().bottom);
  await app.key('settings_eula').waitFor();
  await keyboard.press('End');
  // Polled, because scrolling can go on after the key press. End has to bring the row's bottom
  // edge above 780, and Home has to push it below again, even with the focus on a control outside
  // the scrolling part.
  await expect.poll(() => bottomOf('settings_eula')).toBeLessThan(780);
  await keyboard.press('Tab'); // To the way back, which stands beside all that scrolls.
  await keyboard.press('Home');
  await expect.poll(() => bottomOf('settings_eula')).toBeGreaterThan(780);
  await app.key('settings_contacts').tap();
  await addMoneroContact(app, 'Ann');
  expect(await hiddenBefore(app, 'contacts_chain_tab_solana')).toEqual([]);
  await backToHome(app);

  await app.key('floating_tab_1').tap();
  await app.key('chain_row_bitcoin').focus();
  // Moves the row to the last place. The focus has to travel with it, and the row has to be in
  // sight where it lands.
  await keyboard.press('Alt+End');
  await expect.poll(() => focusOf(app)).toEqual({ name: 'chain_row_bitcoin', isSeen: true });
  await app.text('Place 8 of 8').waitFor(); // For whoever hears it.

  await app.key('floating_tab_0').tap();
  await app.key('home_send').focus();
  await keyboard.press('Enter');
  await keyboard.type('2.75'); // The page isn't there yet.
  // The whole amount has to arrive, including the keys pressed while the page was still on its
  // way.
  await app.shows('send_amount_figure', '2.75');
  await keyboard.press('Enter');
  // Nobody hears a button that is disabled.
  await app.page.locator('body > [role=status]', { hasText: 'Not enough tdUSD' }).waitFor();
});

test('Tab, Enter and Escape leave a field as people expect, and lose nothing', async () => {
  const { app, address } = await startFundedZano();
  const { keyboard } = app.page;
  await fundAddress(app.dataFolder, address, '10', 'tdUSD');
  await app.shows('home_assets', '10 tdUSD', 20_000);
  // Goes by the label for screen readers, not by data-key. Without a label the answer is an empty
  // string, which fails the comparison instead of throwing.
  const focused = () => app.page.evaluate(() => document.activeElement?.ariaLabel ?? '');
  await app.key('home_send').tap();
  await app.key('send_recipient_row').focus();
  await keyboard.press('Enter');
  await keyboard.type(walletKeysOf(new Uint8Array(32).fill(7)).address);
  await keyboard.press('Tab');
  await app.key('send_recipient_row').waitFor(); // In the field's place.
  // The field is gone by now, replaced by the row. The focus has to go on to the button after it
  // instead of falling back to the top of the page.
  expect(await focused()).toBe('Clear recipient');
  // The focus is still on the clear button, yet the digit has to count as the amount and Enter has
  // to lead on to the review, where the note is.
  await keyboard.type('1');
  await keyboard.press('Enter');
  await app.key('send_review_note').focus();
  await keyboard.type('Lunch');
  await keyboard.press('Enter');
  await keyboard.press('Tab');
  expect(await focused()).toBe('Share with recipient');
  await backToHome(app);

  await app.key('home_header_settings').tap();
  await app.key('settings_contacts').tap();
  await app.key('contacts_add').tap();
  await app.key('contact_address_field').focus();
  // Escape ends the writing but has to leave a place to go on from: Tab leads forward to the
  // cancel button, Shift+Tab back to the name. Each round ends by focusing the address again, so
  // both directions start at the same field.
  for (const [key, next] of [
    ['Tab', 'contact_cancel'],
    ['Shift+Tab', 'contact_name_field'],
  ] as const) {
    await keyboard.type('Zx');
    await keyboard.press('Escape');
    await keyboard.press(key); // From where they were, not from the top of the sheet.
    await app.page.locator(`[data-key=${next}]:focus`).waitFor();
    await app.key('contact_address_field').focus();
  }
  await app.key('contact_name_field').fill('Ann');
  await app.key('contact_address_field').fill(address);
  await app.key('contact_save').focus();
  await keyboard.press('Enter');
  await app.page.locator('[data-key=contacts_add]:focus').waitFor();
  await keyboard.press('Enter'); // The same press, of a hand that shakes.
  // Gives a sheet opened by the second Enter time to appear. count() below doesn't wait, so
  // without this it could answer 0 too early.
  await app.overflow();
  expect(await app.key('contact_save').count()).toBe(0);
  await backToHome(app);

  // Types into a field, leaves it with Escape and expects the text to be there still. The wait in
  // between matters: a field that is emptied late would pass otherwise.
  const keeps = async (key: string, text: string) => {
    await app.key(key).focus();
    await keyboard.type(text);
    await keyboard.press('Escape');
    await app.overflow(); // Waits until the page has come to rest.
    expect(await app.key(key).inputValue()).toBe(text);
  };
  await app.key('home_receive').tap();
  await app.key('receive_amount_add').tap();
  await keeps('receive_amount_input', '2.5');
  await app.back();
  await app.key('home_header_settings').tap();
  await app.key('settings_nodes').tap();
  await keeps('node_custom_field', 'https://node.example');
  await app.back();
  await app.key('settings_aliases').tap();
  await keeps('alias_field', 'alice');
  await backToHome(app);

  await app.key('home_view_all').tap();
  await app.key('history_search').focus();
  await keyboard.type('nobody');
  await keyboard.press('Escape');
  // A search behaves differently from the fields above: the first Escape empties it, the second
  // closes it. Waiting for the empty value keeps the two presses apart.
  await expect.poll(() => app.key('history_search').inputValue()).toBe('');
  await keyboard.press('Escape');
  await app.key('history_search').waitFor({ state: 'detached' });
});

test('a page that has asked gets the keys back, and Tab stays in the window, where secrets would hide without it', async () => {
  const app = await startApp({ wallets: ['zano'], width: 360, reducesMotion: true });
  const { keyboard } = app.page;
  await app.enterPin(readyPin);
  await app.key('floating_tab_2').tap();
  await visit(app, site.page('/shop'));
  await app.webPage.says('taps').toBe('Tapped 0 times');
  for (const [key, isAtTop] of [
    ['End', false],
    ['Home', true],
  ] as const) {
    // Presses the key again at each poll, since one that came too early is lost. Repeating End or
    // Home does no harm, as the page is already at that end.
    const isAtTopAfterKey = async () => {
      await keyboard.press(key); // The first one can come before anybody has seen the page.
      return app.webPage.inside('scrollY === 0');
    };
    await expect.poll(isAtTopAfterKey).toBe(isAtTop);
  }
  await app.webPage.tap('person');
  await expect.poll(() => app.webPage.inside('document.activeElement.id')).toBe('person');
  await keyboard.type('Ann');
  await app.webPage.says('person').toBe('Ann');
  // The timer lets this call return before confirm blocks the page's script. Called directly,
  // confirm would hold it up until somebody answers.
  await app.webPage.inside('void setTimeout(() => confirm("Are you there?"))');
  await app.text('Are you there?').waitFor();
  await keyboard.press('Escape');
  await app.text('Are you there?').waitFor({ state: 'detached' });
  // Nothing is tapped in between, so this text only arrives if closing the question gives the
  // focus back to the page and to the same field.
  await keyboard.type(' Smith');
  await app.webPage.says('person').toBe('Ann Smith');
  await keyboard.press('Escape'); // Might be for what the page offers to whoever writes there.
  await keyboard.type('son');
  await app.webPage.says('person').toBe('Ann Smithson');
  await keyboard.press('Tab');
  await keyboard.press('Space');
  await app.page.getByRole('dialog', { name: 'Choose' }).waitFor();
  await keyboard.press('ArrowDown');
  await keyboard.press('Enter');
  await app.webPage.says('coin').toBe('Ethereum');
  // By its name, with the space in it, and in the open list, too.
  await app.webPage.inside(`void coin.add(new Option('Bitcoin Cash'))`);
  // Space opened the list a few steps earlier. Between letters it has to count as part of the name
  // instead.
  await keyboard.type('Bitcoin C');
  await app.webPage.says('coin').toBe('Bitcoin Cash');
  await keyboard.press('Enter');
  await app.page.getByRole('button', { name: 'Bitcoin Cash' }).and(app.page.locator(':focus')).waitFor();
  // The Enter before this opened the list, with the focus on the current choice. Letters move
  // within the list, and the next Enter takes what they found.
  await keyboard.type('za');
  await keyboard.press('Enter');
  await app.webPage.says('coin').toBe('Zano');
  // To the toolbar, and back with a key that has no other use there.
  for (const key of ['F6', 'End', 'Tab']) {
    await keyboard.press(key);
  }
  await keyboard.type('Bonn');
  await app.webPage.says('city').toBe('Bonn');
  expect(await app.key('web_page').evaluate((page) => getComputedStyle(page).outlineStyle)).toBe('solid');

  await leavePage(app);
  await app.key('floating_tab_0').tap();
  await openNewBackupFile(app, readyPin);
  // Records where each press lands. After the save button Tab wraps round to the header's back
  // button instead of leaving the window, and Shift+Tab retraces the same way to the field.
  const stops: string[] = [];
  for (const key of ['Tab', 'Tab', 'Shift+Tab', 'Shift+Tab']) {
    await keyboard.press(key);
    stops.push((await focusOf(app)).name);
  }
  expect(stops).toEqual(['backup_save', 'push_header_back', 'backup_save', 'backup_password_confirm']);
  await keyboard.type('!');
  await expect.poll(() => app.key('backup_password_confirm').inputValue()).toMatch(/!$/);
  await keyboard.press('Escape'); // Ends the writing alone: behind the page lies the PIN.
  await expect.poll(async () => (await focusOf(app)).name).not.toBe('backup_password_confirm');
  expect(await app.key('backup_password_confirm').inputValue()).toMatch(/!$/);
});
