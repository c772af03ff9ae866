/*
 * Uses the app's built-in browser as a person would, on pages that a local site serves, among them
 * hostile ones. Two levels are at work: app.page reaches the app's own buttons, and app.webPage
 * reaches the page shown within, where inside runs a piece of script. Where the length or moment
 * of a press matters, touches go through a raw protocol session with times of their own. Each test
 * starts its own app, but the site and its list of requests are shared, so requests are counted by
 * paths that a single test uses.
 */
import { join } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import { fileURLToPath } from 'node:url';
import { expect, test } from 'vitest';
import type { App } from './driver/app';
import { browsersOver } from './driver/browsers_over';
import { readyPin } from './driver/ready_folder';
import { serveSite } from './driver/serve_site';
import { startApp } from './driver/start_app';
import { leavePage, visit } from './driver/visit';

const site = serveSite();

async function openBrowser(app: App): Promise<void> {
  await app.enterPin(readyPin);
  await app.key('floating_tab_2').tap();
}

test('someone visits a shop, fills in its fields, goes on and back, and is known again after a restart', async () => {
  const app = await startApp({ wallets: ['zano'], width: 360 });
  await openBrowser(app);
  expect(await app.overflow()).toEqual([]);
  // Text with spaces is no address, so the app must answer with a message and open nothing.
  await visit(app, 'which shop.example is open');
  await app.text("That doesn't look like a web address.").waitFor();

  // The tab is open before its page covers the cards, and moves none of them.
  await app.page.evaluate(() => {
    const find = (selector: string) => document.querySelector(selector) !== null;
    new MutationObserver(() => {
      // Leaves a mark if the row for open tabs ever shows while the page's view is not there yet.
      // A later look at the screen could miss such a short jump.
      if (find('[data-key=browser_resume_tabs]') && !find('[data-route=browserView]')) {
        document.body.dataset.jumped = '';
      }
    }).observe(document.body, { subtree: true, childList: true });
  });
  await visit(app, site.page('/shop'));
  await app.webPage.tap('taps');
  await app.webPage.says('taps').toBe('Tapped 1 times');
  expect(await app.page.locator('[data-jumped]').count()).toBe(0);
  /** "none": the on-screen keyboard stays away. */
  const keyboard = () => app.page.evaluate(() => (document.activeElement as HTMLElement | null)?.inputMode);
  expect(await keyboard()).toBe('none');
  await app.webPage.tap('person');
  // Two things have to follow the tap: the page gives its field the focus, and the app's own
  // element asks for a keyboard.
  await expect.poll(() => app.webPage.inside('document.activeElement.id')).toBe('person');
  await expect.poll(keyboard).toBe('text');
  // Pushes the fields down, so that a keyboard would cover them unless the page moves.
  await app.webPage.inside('document.body.style.paddingTop = "400px"');
  const setRoom = (height: string) =>
    app.page.evaluate(
      (text) => document.documentElement.style.setProperty('--keyboard-height', text),
      height,
    );
  // People write into frames of other sites, too, such as the number of a card.
  for (const id of ['frame', 'person']) {
    // Scrolling back to the top and focusing without scrolling leave the field out of sight;
    // bringing it up is then up to the change of room below.
    await app.webPage.inside(`scrollTo(0, 0), ${id}.focus({ preventScroll: true })`);
    await setRoom('300px');
    // Both must hold: the page has become lower, and the field ends above its lower edge.
    const sees = `innerHeight < 400 && ${id}.getBoundingClientRect().bottom <= innerHeight`;
    await expect.poll(() => app.webPage.inside(sees)).toBe(true);
    await setRoom('0px');
    await expect.poll(() => app.webPage.inside('innerHeight > 400')).toBe(true);
  }
  await app.webPage.inside('document.body.style.paddingTop = ""');
  await app.page.keyboard.type('Ann');
  await app.webPage.says('person').toBe('Ann');
  // From one text to the next the on-screen keyboard stays.
  await app.webPage.inside('void person.insertAdjacentHTML("afterend", "<input id=family>")');
  await app.page.evaluate(() => {
    // Focusout bubbles up to the window, so the app losing the focus for a moment between the two
    // fields would leave a mark.
    addEventListener('focusout', () => document.body.toggleAttribute('data-closed', true), { once: true });
  });
  // Typing goes to the app's page, and the keys have to find their way into the field shown
  // within.
  await app.page.keyboard.press('Tab');
  await app.page.keyboard.type('Smith');
  await app.webPage.says('family').toBe('Smith');
  expect(await app.page.locator('[data-closed]').count()).toBe(0);
  await app.webPage.tap('coin');
  await app.page.getByRole('button', { name: 'Ethereum' }).tap();
  await app.webPage.says('coin').toBe('Ethereum');
  await app.webPage.tap('ask');
  await app.text('localhost says').waitFor();
  await app.key('page_dialog_ok').tap();
  await app.webPage.says('ask').toBe('You said yes');
  // Many web apps are a single document. Back within it, they go on with what they load, and may ask again.
  await app.webPage.inside(
    `void (history.pushState(0, '', '?item'), fetch('/never').catch(() => ask.remove()))`,
  );
  await app.page.locator('[data-key=browser_back]:enabled').waitFor();
  // The request to /never is still open. Were it aborted by going back, its catch would remove the
  // button that is tapped next.
  await app.back();
  await expect.poll(() => app.webPage.inside('location.search')).toBe('');
  await app.webPage.tap('ask');
  await app.key('page_dialog_ok').tap();
  await app.webPage.tap('copy');
  await expect.poll(() => app.page.evaluate(() => navigator.clipboard.readText())).toMatch(/^bc1q/);
  expect(await app.overflow()).toEqual([]);

  await app.webPage.tap('next');
  await expect.poll(() => app.webPage.inside('location.search')).toBe('?next');
  // The address within the page changes before the app's button does, so the test waits for the
  // button.
  await app.page.locator('[data-key=browser_back]:enabled').waitFor();
  await app.back();
  // Until it has loaded, it may still scroll to where it was.
  await expect.poll(() => app.webPage.inside('location.search + document.readyState')).toBe('complete');
  await app.webPage.tap('popup');
  await app.shows('browser_tabs', '2');
  await app.page.getByLabel('Web page').and(app.page.locator(':focus')).waitFor(); // Keys go on in the new one.
  // The page that is left is still on its way out.
  await app.key('browser_leave').tap();
  await app.key('browser_resume_tabs').tap();
  await app.webPage.tap('taps');
  await app.webPage.says('taps').toBe('Tapped 1 times');
  // A page closes what a page has opened, and nothing else.
  await app.webPage.inside('close()');
  // This page was opened by another one and may close itself.
  await app.shows('browser_tabs', '1');
  // The tab that is left was opened by the person, so the same call must do nothing, and the page
  // must still take a tap.
  await app.webPage.inside('close()');
  await app.webPage.tap('taps');
  await app.webPage.says('taps').toBe('Tapped 1 times');

  await app.stop();
  await app.start();
  await openBrowser(app);
  await visit(app, site.page('/shop'));
  // The shop is visited once after the restart, so a count of three or more has to include visits
  // from before it.
  await expect.poll(() => app.webPage.inside('document.cookie')).toMatch(/visits=[3-9]/);
});

test('windows of a page are tabs that it can fill, send to and hear from, and stand under the name of who fills them', async () => {
  const app = await startApp({ wallets: ['zano'], width: 360 });
  await openBrowser(app);
  await visit(app, site.page('/shop'));
  await app.webPage.says('taps').toBe('Tapped 0 times');
  /** On a tap, in the page that is shown. */
  const have = async (action: string) => {
    // The action runs inside a real tap, because browsers limit what a page may do, such as
    // opening windows, without one. The void drops the function that the assignment would
    // otherwise give back.
    await app.webPage.inside(`void (document.getElementById('taps').onclick = () => { ${action} })`);
    await app.webPage.tap('taps');
  };
  const isBack = async (path = '/shop') => {
    // One string checks two things: "/shopnull" means that the path is /shop and that the page has
    // no opener, so it is the first tab and not a window it opened.
    await expect.poll(() => app.webPage.inside('location.pathname + opener')).toBe(`${path}null`);
    await wait(500); // Nobody sees at once where they are.
  };
  await have(
    `const bill = open(''); bill.document.write('<title>Bill</title><p id=sum>5 ZANO'); bill.document.close()`,
  );
  await app.webPage.says('sum').toBe('5 ZANO');
  // A window that the page fills itself has no address of its own, so the name of its opener
  // stands there.
  await app.shows('browser_address', 'localhost');
  await app.key('browser_tabs').tap();
  await app.page.getByRole('button', { name: 'Close Bill' }).waitFor();
  await app.back();
  await app.key('browser_tabs').tap({ trial: true }); // The list has gone.
  // The first step back closed the list of tabs, and this one leaves the window.
  await app.back();
  await isBack();

  // A link can name a window that is open already, whoever's page is there by now.
  for (const url of [site.page('/inner', '127.0.0.1'), site.page('/shop?bill'), site.page('/shop?more')]) {
    await app.webPage.inside(
      `void document.body.insertAdjacentHTML('afterbegin', '<a id="bill" target="bill" href="${url}">Bill</a>')`,
    );
    await app.webPage.tap('bill');
    await expect.poll(() => app.webPage.inside('location.href')).toBe(url);
    await app.shows('browser_tabs', '2');
    await app.key('browser_tabs').tap();
    // The page that holds the link is first in the list; the window it named stays open behind it,
    // for the next address.
    await app.page.locator('[data-key^=browser_tab_row_]').first().tap();
    await isBack();
    // Each round adds a link with the same id, so the old one goes first.
    await app.webPage.inside('bill.remove()');
  }
  // An empty address with a known name returns the window that is open without loading anything,
  // and so it can be closed from here.
  await app.webPage.inside(`open('', 'bill').close()`);
  await app.shows('browser_tabs', '1');

  // A page that lets people log in with another site's account, which is slow to come.
  await have(`const login = open('${site.page('/never?login', '127.0.0.1')}');
    login.document.body.innerHTML = 'Your bank'`);
  await app.shows('browser_tabs', '2');
  // The other site has not answered yet and what is seen was written by the shop, so the shop's
  // name must stay.
  await app.shows('browser_address', 'localhost');
  await app.back();
  await isBack();
  await have(
    `onmessage = ({ data }) => { document.title = data }; open('${site.page('/inner', '127.0.0.1')}')`,
  );
  await app.shows('browser_address', '127.0.0.1');
  // Before it, the window is whole and empty.
  await expect
    .poll(() => app.webPage.inside('location.pathname + document.readyState'))
    .toBe('/innercomplete');
  // The message is sent before the window closes; the title checked below shows that it arrived.
  await app.webPage.inside(`void (opener.postMessage('Ann', '*'), close())`);
  await isBack();
  await expect.poll(() => app.webPage.inside('document.title')).toBe('Ann');

  // A window of the same site finds the wallet, too.
  await have(`window.opened = open('/shop?window')`);
  await expect.poll(() => app.webPage.inside('location.search')).toBe('?window');
  await app.webPage.tap('connect');
  await app.text('See your wallet address and alias').waitFor();
  // Whoever opened it leads it on: nobody is asked in the name of a page that has gone.
  await app.webPage.inside(`void (opener.opened.location = '${site.page('/inner', '127.0.0.1')}')`);
  // The question was asked for the shop's page. Once another page takes its place, the question
  // has to vanish without an answer.
  await app.key('companion_access_approve').waitFor({ state: 'detached' });
  await app.shows('browser_address', '127.0.0.1');

  await leavePage(app);
  await visit(app, site.page('/order'));
  await app.webPage.says('number').toBe('0');
  // What people send into a new window arrives once, also when a script does it.
  for (const [orders, way] of [
    ['1', `form.target = '_blank'`],
    ['2', `event.preventDefault(); open('', 'pay'); form.target = 'pay'; form.submit()`],
  ] as const) {
    // The first way lets the browser send the form into a new window. The second stops that, opens
    // a named window and sends the form by script; submit() does not fire this handler again, so
    // it does not loop.
    await app.webPage.inside(`void (document.querySelector('form').onsubmit = (event) => {
      const form = event.target; ${way}; })`);
    await app.webPage.tap('order');
    await app.webPage.says('number').toBe(orders);
    await app.back();
    await isBack('/order');
  }
  // One request for the visit and one for each of the two orders. A window that loaded its page a
  // second time would make it four.
  expect(site.requests.filter((path) => path === '/order')).toHaveLength(3);
});

/** In the order in which they stand. */
const cards = (app: App) =>
  app.page
    .locator('[data-key^=browser_bookmark_]')
    .evaluateAll((cards) =>
      cards.map((card) => card.getAttribute('data-key')?.replace('browser_bookmark_', '')),
    );

test('bookmarks are saved from a page, held to change them, dragged elsewhere, and removed', async () => {
  const app = await startApp({ wallets: ['zano'], width: 360 });
  await openBrowser(app);
  await visit(app, site.page('/shop'));
  await app.webPage.says('taps').toBe('Tapped 0 times');
  await app.overflow(); // Its title comes a moment later.
  await app.key('browser_bookmark').tap();
  await expect.poll(() => app.key('browser_bookmark_name').inputValue()).toBe('Shop');
  expect(await app.overflow()).toEqual([]);
  await app.key('browser_bookmark_save').tap();
  await app.text('Saved to dApps').waitFor();
  await app.key('browser_leave').tap();
  await app.shows('browser_resume_tabs', 'Resume 1 open tab');

  const card = app.page.getByRole('button', { name: /^Shop/ });
  // The tab bar lies over the lower edge.
  await card.evaluate((card) => {
    card.scrollIntoView({ block: 'center' });
  });
  // Raw touches can be held and moved, which a plain tap can't do.
  const fingers = await app.page.context().newCDPSession(app.page);
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...touchPoints: { x: number; y: number }[]) =>
    fingers.send('Input.dispatchTouchEvent', { type, touchPoints });
  const middleOf = async (view: typeof card) => {
    // A view that is not drawn has no box, and then the test fails here instead of touching a
    // wrong place.
    const { x, y, width, height } = (await view.boundingBox()) ?? expect.fail();
    return { x: x + width / 2, y: y + height / 2 };
  };
  await app.overflow(); // Waits until all is at rest.
  const start = await middleOf(card);
  // Held and let go without moving, the card offers to be changed.
  await touch('touchStart', start);
  await app.page.locator('[data-lifted=held]').waitFor();
  await touch('touchEnd');
  await app.key('browser_card_edit').tap();
  await app.key('browser_bookmark_name').fill('My shop');
  await app.key('browser_bookmark_save').tap();
  const renamed = app.page.getByRole('button', { name: /My shop/ });
  await renamed.waitFor();

  await app.overflow();
  const before = await cards(app);
  // The new bookmark stands last, right behind zano-explorer, which the expected order below
  // relies on.
  const own = before.at(-1);
  const explorer = await middleOf(app.key('browser_bookmark_zano-explorer'));
  await touch('touchStart', await middleOf(renamed));
  await app.page.locator('[data-lifted=held]').waitFor();
  // Five equal steps: over a distance of 100 pixels the finger is at 20, 40, 60, 80 and 100. A
  // single jump would be no drag as a hand makes it.
  for (let step = 1; step <= 5; step += 1) {
    const from = start;
    await touch('touchMove', {
      x: from.x + ((explorer.x - from.x) * step) / 5,
      y: from.y + ((explorer.y - from.y) * step) / 5,
    });
  }
  await touch('touchEnd');
  // The last two change places: both are cut from the old order and put back with the own card in
  // front.
  await expect.poll(() => cards(app)).toEqual([...before.slice(0, -2), own, 'zano-explorer']);

  // A mouse takes the card by its picture, too.
  const { mouse } = app.page;
  const [first = '', second = ''] = before;
  await app.key(`browser_bookmark_${second}`).scrollIntoViewIfNeeded();
  await app.key(`browser_bookmark_${second}`).locator('img').hover();
  await mouse.down();
  await app.page.locator('[data-lifted=held]').waitFor();
  const target = await middleOf(app.key(`browser_bookmark_${first}`));
  await mouse.move(target.x, target.y, { steps: 5 });
  await mouse.up();
  // The second card was dropped on the first, so these two have swapped.
  await expect.poll(async () => (await cards(app)).slice(0, 2)).toEqual([second, first]);

  // Sends a press whose length is given by its timestamps, so a slow machine does not turn a short
  // press into a long one. With isHeld the finger stays down until the card is lifted.
  const press = async (view: typeof card, ms: number, isHeld = false) => {
    await view.tap({ trial: true }); // What has just left may still cover it.
    const touchPoints = [await middleOf(view)];
    const begun = Date.now();
    const send = (type: 'touchStart' | 'touchEnd', timestamp: number) =>
      fingers.send('Input.dispatchTouchEvent', {
        type,
        touchPoints: type === 'touchStart' ? touchPoints : [],
        timestamp: timestamp / 1_000,
      });
    await send('touchStart', begun);
    if (isHeld) {
      await app.page.locator('[data-lifted=held]').waitFor();
    }
    await send('touchEnd', begun + ms);
  };
  await renamed.scrollIntoViewIfNeeded();
  await app.overflow();
  // Done twice, because a card that was held and let go must be ready to be held again.
  for (let time = 1; time <= 2; time += 1) {
    await press(renamed, 600, true);
    await app.key('browser_card_edit').waitFor();
    await app.page.keyboard.press('Escape');
    await app.key('browser_card_edit').waitFor({ state: 'detached' });
    await app.overflow();
  }
  // A hand that is slow with all that it presses has only tapped.
  await press(app.page.getByRole('heading', { name: 'Browser' }), 600);
  await press(renamed, 800);
  // The slow press counted as a tap and opened the bookmark, so there is a page to leave.
  await leavePage(app);

  await app.key('browser_resume_tabs').tap();
  await app.key('browser_bookmark').tap();
  await app.key('browser_unbookmark_confirm').tap();
  await app.key('browser_leave').tap();
  // Removing the bookmark happens at once, and the undo must bring it back under its changed name.
  await app.page.getByRole('button', { name: 'Undo' }).tap();
  await renamed.waitFor();
});

test('a first page that never answers can be stopped, and asked again', async () => {
  const app = await startApp({ wallets: ['zano'], width: 360 });
  await openBrowser(app);
  await visit(app, site.page('/never?first'));
  // The query keeps this path apart from the other requests to /never.
  const visits = () => site.requests.filter((path) => path === '/never?first').length;
  await expect.poll(visits).toBe(1);
  // "Reload" comes to lie under the finger that has tapped "Stop", and takes no second tap of it.
  const isCovered = app.key('browser_reload').evaluate(async (button) => {
    // Waits frame by frame for the label to change, since the same button turns from stopping to
    // reloading.
    while (button.ariaLabel !== 'Reload') {
      await new Promise(requestAnimationFrame);
    }
    const { x, y, width, height } = button.getBoundingClientRect();
    let hit: Element | null = button;
    // Gives the cover up to six frames to appear, and ends early once something else lies over the
    // middle of the button.
    for (let frame = 0; frame < 6 && button.contains(hit); frame += 1) {
      await new Promise(requestAnimationFrame);
      hit = document.elementFromPoint(x + width / 2, y + height / 2);
    }
    return !button.contains(hit);
  });
  // The watch above already runs in the page, as its promise is awaited after this tap; started
  // later, it could miss the change.
  await app.page.getByRole('button', { name: 'Stop' }).tap();
  expect(await isCovered).toBe(true);
  await app.page.getByRole('button', { name: 'Reload' }).tap();
  await expect.poll(visits).toBe(2);
  await app.shows('browser_address', 'localhost');

  // The page ends while "Stop" is pressed.
  const stop = app.page.getByRole('button', { name: 'Stop' });
  await stop.tap({ trial: true }); // Waits until it can be reached.
  const { x, y, width, height } = (await stop.boundingBox()) ?? expect.fail();
  const session = await app.page.context().newCDPSession(app.page);
  const touchPoints = [{ x: x + width / 2, y: y + height / 2 }];
  await session.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints });
  // The script's click ends the loading while the finger is still down, which puts the other
  // button under it.
  await stop.dispatchEvent('click');
  await app.page.getByRole('button', { name: 'Reload' }).waitFor();
  await session.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
  await app.page.waitForTimeout(500);
  // Lifting the finger must not count as a tap on the new button, so after half a second there is
  // still no third request.
  expect(visits()).toBe(2);
});

test('a hostile page keeps nobody, and stands under no other’s name', async () => {
  const app = await startApp({ wallets: ['zano'], width: 360 });
  await openBrowser(app);
  await visit(app, site.page('/hostile', '127.0.0.1'));
  await app.webPage.tap('bank');
  // The load has begun but nothing has come, so the address must still name the page that is
  // shown.
  await app.key('browser_progress').waitFor();
  await app.shows('browser_address', '127.0.0.1');
  await app.key('browser_reload').tap(); // Stops the bank's page.

  await app.webPage.tap('windows');
  await app.shows('browser_tabs', '2');
  await app.key('browser_tabs').tap();
  const close = app.page.getByRole('button', { name: 'Close Shop' });
  await close.tap({ trial: true });
  // Measured before the tab closes, because its button is gone afterwards.
  const { x, y, width, height } = (await close.boundingBox()) ?? expect.fail();
  await close.tap();
  // The next tab comes to lie under a finger that taps twice.
  await app.page.waitForTimeout(200);
  // The second tap hits the same spot, where the next tab's button now lies; that tab has to
  // survive it to be opened below.
  await app.page.touchscreen.tap(x + width / 2, y + height / 2);
  await app.page.getByRole('button', { name: /^You have won/ }).tap();

  await app.webPage.tap('dialogs');
  // The one before it may still be on its way out.
  const wayOut = app.key('page_dialog_close_tab').last();
  // The page opens one dialog after another. Each is confirmed until the app offers to close the
  // tab instead.
  while (!(await wayOut.isVisible())) {
    await app.key('page_dialog_ok').last().tap();
  }
  await wayOut.tap();
  await app.key('browser_url_field').waitFor();
  // The tab is gone altogether and not just left in the background.
  await expect.poll(() => app.key('browser_resume_tabs').count()).toBe(0);
});

test('a page holds nobody by its own history, and lends no taps to another site', async () => {
  const app = await startApp({ wallets: ['zano'], width: 360 });
  await openBrowser(app);
  await visit(app, site.page('/hostile', '127.0.0.1'));
  await app.webPage.tap('outcome');
  // Each step back makes the page add a new entry, so its history alone would never end. The
  // handler is called once by hand to add the first.
  await app.webPage.inside(`void (onpopstate = () => history.pushState(0, '', '?again'), onpopstate())`);
  await app.page.locator('[data-key=browser_back]:enabled').waitFor();
  await app.back();
  // After a single step the button is off, so the added entries don't count as places to go back
  // to.
  await app.page.locator('[data-key=browser_back]:disabled').waitFor();

  // Its first button stands where the shop has its own.
  const leadOn = `() => { location.href = '${site.page('/shop')}' }`;
  await app.webPage.inside(`void (document.getElementById('dialogs').onclick = ${leadOn})`);
  // Taken while the hostile page is shown, since the touches must keep hitting this spot after the
  // shop has replaced it.
  const position = await app.webPage.placeOf('dialogs');
  const isThere = async () => (await app.webPage.inside('document.title')) === 'Shop';
  const fingers = await app.page.context().newCDPSession(app.page);
  const box = (await app.page.locator('[data-key=web_page]:visible').boundingBox()) ?? expect.fail();
  // The place is relative to the page, and the box says where the page lies in the app: a button
  // at 200 in a page that begins at 100 is touched at 300.
  const touchPoints = [{ x: box.x + position.x, y: box.y + position.y }];
  let last = Date.now();
  // Taps until three rounds have ended with the shop on the screen; rounds before it arrives don't
  // count.
  for (let further = 0; further < 3; further += (await isThere()) ? 1 : 0) {
    // They go on as quickly when the phone is busy, and hears of it late.
    last = Math.min(Date.now(), last + 200);
    // Taps are 200 ms apart but never stamped later than now. After one at 1,000 ms, the next is
    // stamped 1,200 if the clock says 1,900, and 1,100 if it says 1,100.
    const timestamp = last / 1_000;
    await fingers.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints, timestamp });
    await fingers.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [], timestamp });
    if (await isThere()) {
      // Keys press as well.
      for (const key of [
        { key: 'Tab', windowsVirtualKeyCode: 9 },
        { key: ' ', text: ' ', windowsVirtualKeyCode: 32 },
      ]) {
        // Tab moves the focus to a button and the space key would press it, so each round tries
        // the keyboard as well as the finger.
        for (const type of ['keyDown', 'keyUp'] as const) {
          await fingers.send('Input.dispatchKeyEvent', { type, ...key, timestamp });
        }
      }
    }
  }
  // Not one of the quick taps and keys may have reached the shop's button.
  await app.webPage.says('taps').toBe('Tapped 0 times');
  await wait(500); // By now they have seen where they are.
  // The block is meant to be short: after the pause an ordinary tap has to count.
  await app.webPage.tap('taps');
  await app.webPage.says('taps').toBe('Tapped 1 times');

  // Nor does it open that site in the moment in which they press.
  await leavePage(app);
  await visit(app, site.page('/hostile?turn', '127.0.0.1'));
  await app.shows('browser_address', '127.0.0.1');
  // Starts watching before the page is made to turn and is awaited later. It gives the time at
  // which the address first names the other site.
  const turnedAt = app.page.evaluate(async () => {
    while (!document.querySelector('[data-key=browser_address]')?.textContent.startsWith('localhost')) {
      await new Promise(requestAnimationFrame);
    }
    return Date.now();
  });
  // The shop opens 800 ms after the tap, so the person sees no link between the two.
  const turn = `() => setTimeout(open, 800, '${site.page('/shop')}')`;
  await expect.poll(() => app.webPage.inside('document.title')).toBe('You have won');
  await app.webPage.inside(`void (document.getElementById('dialogs').onclick = ${turn})`);
  await app.webPage.tap('dialogs');
  // Stamped 100 ms after the turn, too soon for anyone to have seen the new address.
  const timestamp = ((await turnedAt) + 100) / 1_000;
  await fingers.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints, timestamp });
  await fingers.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [], timestamp });
  await wait(500);
  await app.webPage.says('taps').toBe('Tapped 0 times');

  // Nor does it have people open a window beside the app, by what they drop on it.
  const [{ x, y } = expect.fail()] = touchPoints;
  // The test's own file serves as the thing that is dropped, since it surely exists.
  const data = { items: [], files: [fileURLToPath(import.meta.url)], dragOperationsMask: 1 };
  // A drop takes all three events in this order, as a browser would send them.
  for (const type of ['dragEnter', 'dragOver', 'drop'] as const) {
    await fingers.send('Input.dispatchDragEvent', { type, x, y, data });
  }
  await wait(500);
  // A dropped file that the browser opened by itself would show up here as a second page.
  expect(app.page.context().pages()).toHaveLength(1);
});

test.runIf(process.platform === 'linux')('a browser that a page keeps busy ends with its host', async () => {
  const app = await startApp({ wallets: ['zano'], width: 360 });
  await openBrowser(app);
  await visit(app, site.page('/shop'));
  await app.webPage.says('taps').toBe('Tapped 0 times');
  const find = () => browsersOver(join(app.dataFolder, 'web'));
  // The first process found is frozen; when there is none, the test fails here.
  const [browser = expect.fail()] = await find();
  // A stopped process can't answer a request to quit, much like one that is kept busy, so ending
  // it must not depend on its help.
  process.kill(browser, 'SIGSTOP');
  await app.kill();
  // Polled until no process uses the folder any more, as they may end a little after the host.
  await expect.poll(find).toEqual([]);
});
