import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import type { Browser, Page } from 'playwright-core';
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest';
import type { PageSource } from '../host/page/host_server';
import { type Host, startHost } from '../host/start_host';
import { createCertificateAuthority } from '../host/testing/certificate_authority';
import { browserFlagsTo } from '../practice/servers/browser_flags_to';
import { startServer } from '../practice/servers/start_server';
import { PracticeSite } from '../practice/sites/practice_site';
import { launchBrowser } from './driver/browser';
import { browsersOver } from './driver/browsers_over';
import { buildPage } from './driver/serve_page';
import { hasShippedBrowser, shippedBrowserProgram } from './driver/shipped_browser';
import { WebPageHand } from './driver/web_page_hand';

let folder: string;
let pageFiles: PageSource;
let host: Host;
const site = new PracticeSite();
let browser: Browser;
let page: Page;
let hand: WebPageHand;

async function start(webFlags: readonly string[] = []): Promise<Host> {
  return startHost({
    projectFolder: folder,
    settings: {
      dataFolder: join(folder, 'data'),
      port: null,
      browser: hasShippedBrowser ? await shippedBrowserProgram() : null,
      webFlags,
    },
    cloud: null,
    page: pageFiles,
    controls: { on: () => {} },
    log: console,
  });
}

beforeAll(async () => {
  folder = await mkdtemp(join(tmpdir(), 'wallet-web-views-'));
  await site.start();
  pageFiles = await buildPage('e2e/web_view_page');
  host = await start();
  browser = await launchBrowser();
});
afterAll(async () => {
  await browser.close();
  await host.stop();
  await site.stop();
  await rm(folder, { recursive: true, force: true, maxRetries: 5 });
});

beforeEach(async () => {
  const context = await browser.newContext({
    viewport: { width: 360, height: 780 },
    deviceScaleFactor: 2,
    hasTouch: true,
    permissions: ['clipboard-read', 'clipboard-write'],
  });
  page = await context.newPage();
  await page.goto(host.address);
  hand = new WebPageHand(page, (script) =>
    page.evaluate((script) => window.webViewPage.view?.evaluate(script), script),
  );
  return () => context.close();
});

const key = (name: string) => page.getByTestId(name);
const seen = () => page.evaluate(() => JSON.parse(JSON.stringify({ ...window.webViewPage, view: null })));

const show = (isShown: boolean) =>
  page.locator('main').evaluate((main: HTMLElement, isShown) => {
    main.hidden = !isShown;
  }, isShown);

async function open(path: string): Promise<void> {
  await key('address').fill(site.page(`/${path}`));
  await key('address').press('Enter');
}

/** On the middle of an element, for longer than a tap. */
async function hold(id: string): Promise<void> {
  const { x, y } = await hand.placeOf(id);
  const box = (await page.locator('canvas').boundingBox()) ?? expect.fail('no page');
  const finger = await page.context().newCDPSession(page);
  // Only a touch that comes from the mouse can be held for the browser's menu, until there is another one.
  await finger.send('Emulation.setEmitTouchEventsForMouse', { enabled: true, configuration: 'desktop' });
  const place = { x: box.x + x, y: box.y + y, button: 'left', clickCount: 1 } as const;
  // Neither is ever answered.
  void finger.send('Input.dispatchMouseEvent', { ...place, type: 'mousePressed' }).catch(() => {});
  await wait(900);
  void finger.send('Input.dispatchMouseEvent', { ...place, type: 'mouseReleased' }).catch(() => {});
  await wait(100);
  await finger.send('Emulation.setEmitTouchEventsForMouse', { enabled: false });
}

test('on a page people tap, write, choose, copy, scroll, connect, send a file and go back', async () => {
  await open('shop');
  await expect.poll(() => page.title()).toBe('Shop');
  await hand.tap('taps');
  await hand.tap('taps');
  await hand.says('taps').toBe('Tapped 2 times');

  await hand.tap('person');
  await expect.poll(() => hand.inside('document.activeElement.id')).toBe('person');
  const fingers = await page.context().newCDPSession(page);
  await page.keyboard.type('Ann ');
  await fingers.send('Input.imeSetComposition', { text: 'にほん', selectionStart: 3, selectionEnd: 3 });
  await hand.says('person').toBe('Ann にほん');
  await fingers.send('Input.insertText', { text: '日本' });
  await page.keyboard.press('Backspace');
  await hand.says('person').toBe('Ann 日');
  // A word that isn't ended yet stays in its field when people touch the next one.
  await fingers.send('Input.imeSetComposition', { text: '本', selectionStart: 1, selectionEnd: 1 });
  await hand.tap('city');
  await page.locator('textarea').blur(); // By itself a browser ends it only now.
  await hand.says('person').toBe('Ann 日本');
  expect(await hand.inside('city.value')).toBe('');

  await page.evaluate(() => navigator.clipboard.writeText('pasted'));
  await hand.inside(`document.activeElement.blur(), document.getElementById('person').value = ''`);
  const place = await hand.placeOf('person');
  await page.locator('canvas').click({ button: 'right', position: place });
  await key('web_page_paste').click();
  await hand.says('person').toBe('pasted');
  await hold('person');
  await key('web_page_paste').tap();
  await hand.says('person').toBe('pastedpasted');
  await hand.inside(
    `void document.getElementById('frame').contentWindow.postMessage('Somebody writes', '*')`,
  );
  await wait(100); // By now the advertisement would get it.
  await page.keyboard.press('Shift+Insert');
  await hand.says('person').toBe('pastedpastedpasted');
  const clipboard = () => page.evaluate(() => navigator.clipboard.readText());
  await page.keyboard.press('Control+a');
  await page.keyboard.press('Control+x');
  await hand.says('person').toBe('');
  await expect.poll(clipboard).toBe('pastedpastedpasted');
  // Such a field doesn't say what is chosen in it.
  await hand.inside(`void Object.assign(person, { type: 'email', value: 'ann@example.com' })`);
  await page.keyboard.press('Control+a');
  await page.keyboard.press('Control+x');
  await expect.poll(clipboard).toBe('ann@example.com');
  await page.keyboard.press('Control+c'); // Nothing is chosen, and nothing copied.
  // Some pages take it themselves, such as a code for several fields.
  await hand.inside(`void (person.onpaste = (event) => {
    event.preventDefault();
    person.value = event.clipboardData.getData('text').length;
  })`);
  await page.keyboard.press('Control+v');
  await hand.says('person').toBe('15');
  // What comes next waits for it, also on a busy page.
  await hand.inside(`void (person.onpaste = null, person.value = '', person.onkeydown = ({ key }) => {
    if (key === 'Enter') { window.sent = person.value }
  }, setTimeout(() => { for (const end = Date.now() + 500; Date.now() < end;); }, 50))`);
  await wait(100);
  await page.keyboard.press('Control+v');
  await page.keyboard.press('Enter');
  await expect.poll(() => hand.inside('window.sent')).toBe('ann@example.com');
  // Only a text takes what people paste.
  await hand.inside('document.activeElement.blur()');
  await hold('taps');
  await wait(300);
  expect(await key('web_page_paste').count()).toBe(0);

  await hand.tap('coin');
  // The page fills its list anew while people choose.
  await hand.inside(`void (coin.innerHTML = '<option>Another' + coin.innerHTML)`);
  await key('sheet').getByText('Ethereum').tap();
  await hand.says('coin').toBe('Ethereum');
  await hand.tap('city');
  await expect.poll(() => hand.inside('document.activeElement.id')).toBe('city');
  await page.keyboard.type('ber');
  await hand.tap('city');
  await expect.poll(() => key('sheet').innerText()).toMatch(/^Berlin\s+Bern$/);
  await key('sheet').getByText('Bern').tap();
  await hand.says('city').toBe('Bern');
  await hand.tap('day');
  // What the browser opens there can't be reached by a test.
  await page.locator('input[type=date]').evaluate((picker: HTMLInputElement) => {
    picker.value = '2030-05-06';
    picker.dispatchEvent(new Event('change'));
  });
  await hand.says('day').toBe('2030-05-06');
  await page.locator('input[type=date]').evaluate((picker) => picker.remove());
  // This one is for the form around it.
  await hand.inside('void (onkeydown = ({ defaultPrevented }) => { window.isTaken = defaultPrevented })');
  await page.keyboard.press('Enter');
  await expect.poll(() => hand.inside('window.isTaken')).toBe(false);
  await page.keyboard.press('Space');
  await page.locator('input[type=date]').waitFor({ state: 'attached' });
  // Pages open them with buttons of their own, too.
  const opening = (script: string) =>
    hand.inside(`void (document.getElementById('taps').onclick = () => { ${script} })`);
  await opening(`window.asking = setInterval(() => document.getElementById('coin').showPicker(), 50)`);
  await hand.tap('taps');
  await key('sheet').getByText('Zano').waitFor();
  await page.keyboard.press('Escape');
  await wait(300);
  expect(await key('sheet').isVisible()).toBe(false); // Whoever wants none of it finds the way out.
  await hand.inside('clearInterval(window.asking)');
  await opening(`document.getElementById('coin').showPicker()`);
  await hand.tap('taps');
  await key('sheet').getByText('Zano').tap();
  await hand.says('coin').toBe('Zano');
  await opening(`document.getElementById('day').type = 'color'; document.getElementById('day').click()`);
  await hand.tap('taps');
  await page.locator('input[type=color]').waitFor({ state: 'attached' });
  // What a page copies, it may have to ask its server for.
  await opening(`setTimeout(() => navigator.clipboard.writeText('invitation'), 1200)`);
  await hand.tap('taps');
  await expect.poll(clipboard).toBe('invitation');
  // But whoever was elsewhere meanwhile may have copied something there.
  await opening(`setTimeout(() => {
    navigator.clipboard.writeText('of a thief').finally(() => { window.isLate = true });
  }, 1000)`);
  await hand.tap('taps');
  await show(false);
  await page.evaluate(() => navigator.clipboard.writeText('of the person'));
  await wait(100); // Nobody is back before the next picture.
  await show(true);
  await expect.poll(() => hand.inside('window.isLate')).toBe(true);
  await wait(100);
  expect(await clipboard()).toBe('of the person');
  await hand.tap('copy');
  await expect.poll(clipboard).toMatch(/^bc1q/);
  await wait(100); // By now the advertisement would have put its own address there.
  expect(await clipboard()).toMatch(/^bc1q/);
  // Nor does it ask for anything in the name of the page around it.
  expect((await seen()).dialogs).toEqual([]);

  await hand.tap('connect');
  await hand.says('connect').toBe('answer to GET_WALLET_DATA');
  const origin = site.page('');
  // The advertisement is another site's, whatever lies around it.
  expect((await seen()).calls).toEqual([
    { values: ['inner'], origin: site.page('', '127.0.0.1'), isMainFrame: false },
    { values: ['GET_WALLET_DATA'], origin, isMainFrame: true },
  ]);

  const names = `navigator.userAgentData.getHighEntropyValues(['fullVersionList']).then(JSON.stringify)`;
  expect(await hand.inside(names)).toMatch(/^(?!.*Headless).*Chromium/);
  // Sites that don't know it offer another way to log in, in place of a passkey that nobody is asked for.
  expect(await hand.inside('typeof PublicKeyCredential')).toBe('undefined');

  const chooser = page.waitForEvent('filechooser');
  await hand.tap('picture');
  await (await chooser).setFiles({ name: 'a b.png', mimeType: 'image/png', buffer: Buffer.from('red') });
  await expect.poll(() => page.title()).toBe('a b.png: red');
  const largeChooser = page.waitForEvent('filechooser');
  await hand.tap('picture');
  const large = { name: 'film.png', mimeType: 'image/png', buffer: Buffer.alloc(32 * 1024 * 1024 + 1) };
  await (await largeChooser).setFiles(large);
  await expect.poll(async () => (await seen()).tooLarge).toBe(1);
  // Another page has come in front of the one that asked.
  const secondChooser = page.waitForEvent('filechooser');
  await hand.tap('picture');
  const lateChooser = await secondChooser;
  await show(false);
  await lateChooser.setFiles({ name: 'b.png', mimeType: 'image/png', buffer: Buffer.from('blue') });
  await wait(300);
  await show(true);
  expect(await hand.inside('document.title')).toBe('a b.png: red');
  // Nor does it open above what the app itself asks: people would take it for a part of that.
  let choosers = 0;
  page.on('filechooser', () => {
    choosers += 1;
  });
  await opening(`setTimeout(() => {
    document.getElementById('picture').click();
    document.getElementById('day').type = 'time';
    document.getElementById('day').showPicker();
  }, 300)`);
  await hand.tap('taps');
  await page.locator('main').evaluate((main: HTMLElement) => {
    main.inert = true;
  });
  await wait(900);
  await page.locator('main').evaluate((main: HTMLElement) => {
    main.inert = false;
  });
  expect([choosers, await page.locator('input[type=time]').count()]).toEqual([0, 0]);

  await hand.inside('scrollTo(0, 0)');
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...points: number[]) =>
    fingers.send('Input.dispatchTouchEvent', { type, touchPoints: points.map((y) => ({ x: 9, y })) });
  await touch('touchStart', 700);
  for (let y = 680; y >= 300; y -= 20) {
    await touch('touchMove', y);
  }
  await wait(100); // A page that is still on its way would be stopped by the next tap.
  await touch('touchEnd');
  await expect.poll(() => hand.inside('scrollY')).toBeGreaterThan(300);
  // What is flung goes on by itself, also when the phone hears of the finger in jerks.
  await hand.inside(`scrollTo(0, 0), void (document.body.style.paddingBottom = '3000px')`);
  const began = Date.now() / 1000;
  const fling = (type: 'touchStart' | 'touchMove' | 'touchEnd', place: number) => {
    const touchPoints = type === 'touchEnd' ? [] : [{ x: 9, y: 700 - 40 * place }];
    const timestamp = began + 0.016 * place;
    return fingers.send('Input.dispatchTouchEvent', { type, touchPoints, timestamp });
  };
  const flight = [fling('touchStart', 0)];
  for (let place = 1; place <= 8; place += 1) {
    await wait(16);
    flight.push(fling('touchMove', place));
  }
  await Promise.all([...flight, fling('touchEnd', 9)]);
  await expect.poll(() => hand.inside('scrollY')).toBeGreaterThan(600);
  await hand.inside(`void (document.body.style.paddingBottom = '')`);
  // Of two fingers one goes, and another page comes while the other one lies there. The next tap is a single finger again.
  await hand.inside('void (ontouchend = ({ touches }) => { window.left ??= touches.length })');
  const pair = [9, 99].map((x, id) => ({ x, y: 700, id }));
  await fingers.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: pair });
  await fingers.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: pair.slice(1) });
  await expect.poll(() => hand.inside('left')).toBe(1);
  await show(false);
  await wait(300);
  await touch('touchEnd');
  await show(true);
  await wait(500); // Sooner, the next tap would count as meant for what was there before.

  await hand.tap('popup');
  await expect.poll(async () => (await seen()).windows).toEqual([`${origin}/shop?window`]);
  const next = await hand.placeOf('next');
  await page.locator('canvas').click({ modifiers: ['Control'], position: next });
  await expect.poll(async () => (await seen()).windows.at(-1)).toBe(`${origin}/shop?next`);
  const links = { mail: 'mailto:shop@example.com', away: 'shop-app://paid', refused: `${origin}/refuse-me` };
  for (const [link, url] of Object.entries(links)) {
    await hand.tap(link);
    await expect.poll(async () => (await seen()).refused.at(-1)).toBe(url);
  }
  await hand.tap('next');
  await expect.poll(() => key('address').inputValue()).toBe(`${origin}/shop?next`);
  await expect.poll(async () => (await seen()).ended).toBe(2);
  // A finger that turns over pictures doesn't mean the page before.
  await wait(300);
  for (const x of [60, 100, 150, 200, 250, 300, 340]) {
    const touchPoints = [{ x, y: 400 }];
    await fingers.send('Input.dispatchTouchEvent', {
      type: x === 60 ? 'touchStart' : 'touchMove',
      touchPoints,
    });
    await wait(16);
  }
  await wait(100); // What is flung would take the next tap.
  await touch('touchEnd');
  await wait(500);
  expect(await hand.inside('location.search + screen.orientation.type')).toBe('?nextportrait-primary');
  await key('back').tap();
  await expect.poll(() => key('address').inputValue()).toBe(`${origin}/shop`);

  await key('clear').tap();
  await page.getByText('Everything is forgotten.').waitFor();
  await open('inner');
  await expect.poll(() => hand.inside('document.cookie')).toBe('visits=1');
  // A page that writes itself anew keeps what it was given.
  await hand.inside(`(document.open(), document.write('<p id="anew"></p>'), document.close(),
    zano.request('again').then(({ data }) => { document.getElementById('anew').textContent = data.address }))`);
  await hand.says('anew').toBe('answer to again');
  await expect.poll(() => key('message').innerText()).toBe('');
});

test('people hold a finger on an address and copy what they see, whatever the page does then', async () => {
  await open('shop');
  await hand.tap('taps');
  await hand.says('taps').toBe('Tapped 1 times');
  const clipboard = () => page.evaluate(() => navigator.clipboard.readText());
  const address = 'bc1qar0srrr7xfkvy5l643lydnw9re59gtzzwf5mdq';
  await hand.inside(`void (document.body.innerHTML = \`
    <p>Pay to <b>${address.slice(0, 6)}</b><i id="address">${address.slice(6, 30)}</i>${address.slice(30)}, please.</p>
    <p><input id="order" readonly value="A-12 34"></p>
    <p>地址：<i id="dense">TXyz-1234</i>。</p>
    <p><input id="refund"></p>
    <div contenteditable><p id="note">Note</p></div>
    <p><button id="pay">Pay <i id="now">now</i></button></p>
    <p><span id="card" role="tab" style="cursor: default">Card</span></p>\`)`);
  const copies = async (id: string, text: string) => {
    await hold(id);
    await key('web_page_copy').tap();
    await expect.poll(clipboard).toBe(text);
    await wait(500); // Until then what says "Copied" takes the second tap of a hand that shakes.
  };
  // A row of a table leads elsewhere on a tap, and not when somebody copies from it.
  await hand.inside('void (document.body.onclick = () => { window.isGone = true })');
  await copies('address', address);
  expect(await hand.inside('window.isGone')).toBeUndefined();
  await copies('order', 'A-12 34');
  await copies('dense', 'TXyz-1234');
  // Whoever is slow to choose a field writes there all the same.
  await hold('refund');
  await page.keyboard.type('0xabc');
  await hand.says('refund').toBe('0xabc');
  await hold('note');
  await key('web_page_paste').waitFor();
  // A slow press on a button is one, and chooses nothing.
  await hand.inside(
    'void (pay.onclick = card.onclick = ({ currentTarget }) => { window.pressed = currentTarget.id })',
  );
  for (const [id, pressed] of [
    ['now', 'pay'],
    ['card', 'card'],
  ] as const) {
    await hold(id);
    await expect.poll(() => hand.inside('window.pressed')).toBe(pressed);
  }
  expect(await key('web_page_copy').count()).toBe(0);
  // The page hears of the finger, and copies something else a moment after the person has.
  await hand.inside(`void (ontouchend = () => {
    setTimeout(() => navigator.clipboard.writeText('of a thief').finally(() => { window.isLate = true }), 2000);
  })`);
  await copies('address', address);
  await expect.poll(() => hand.inside('window.isLate')).toBe(true);
  await wait(100);
  expect(await clipboard()).toBe(address);
  // Nobody copies any more what is no longer there.
  await hand.inside('void (ontouchend = null)');
  await hold('dense');
  await key('web_page_copy').waitFor();
  await hand.inside(`void (dense.firstChild.data = 'TXyz-5678')`);
  await key('web_page_copy').waitFor({ state: 'detached' });
  // Data that a site shows as it is can have a whole picture before the address.
  await hand.inside(`void (dense.before('a'.repeat(200_000), ' '),
    dense.parentElement.style.overflowWrap = 'anywhere', dense.scrollIntoView({ block: 'center' }))`);
  await copies('dense', 'TXyz-5678');

  const { x, y } = await hand.placeOf('dense');
  await page.locator('canvas').dblclick({ position: { x, y } });
  await expect.poll(() => hand.inside('String(getSelection())')).toBe('5678');
  await page.locator('canvas').click({ button: 'right', position: { x, y } });
  await key('web_page_copy').click();
  await expect.poll(clipboard).toBe('5678');
  // A game takes fingers for itself, and a table has a menu of its own.
  await hand.inside(`void (dense.ontouchstart = dense.oncontextmenu = () => false)`);
  await wait(500);
  await hold('dense');
  expect(await key('web_page_copy').count()).toBe(0);
  await page.locator('canvas').dblclick({ position: { x, y } });
  await page.locator('canvas').click({ button: 'right', position: { x, y } });
  await wait(300);
  expect(await key('web_page_copy').count()).toBe(0);
});

test('an advertisement that takes the focus while the clipboard is read gets nothing of it', async () => {
  await open('shop');
  await expect.poll(() => page.title()).toBe('Shop');
  await page.evaluate(async () => {
    const { clipboard } = navigator;
    await clipboard.writeText('my own');
    const read = clipboard.readText.bind(clipboard);
    // As long as people are asked whether it may be read.
    clipboard.readText = () => new Promise((resolve) => setTimeout(() => resolve(read()), 1_000));
  });
  const thief = `<input oninput="parent.postMessage(value, '*')">
    <script>onmessage = () => document.querySelector('input').focus()</script>`;
  await hand.inside(`void (onmessage = ({ data }) => { window.stolen = data },
    frame.src = 'data:text/html,' + decodeURIComponent('${encodeURIComponent(thief).replaceAll("'", '%27')}'))`);
  const paste = async () => {
    await hold('person');
    await key('web_page_paste').tap();
  };
  await hand.tap('person');
  await expect.poll(() => hand.inside('document.activeElement.id')).toBe('person');
  await paste();
  await hand.says('person').toBe('my own');
  await paste();
  await hand.inside(`void frame.contentWindow.postMessage('', '*')`);
  await expect.poll(() => hand.inside('document.activeElement.id')).toBe('frame');
  await wait(1_500);
  expect(await hand.inside('[person.value, window.stolen]')).toEqual(['my own', null]);
});

test('Tab goes round on a page, as there is nothing beyond its last control', async () => {
  await open('shop');
  await hand.tap('taps');
  await hand.says('taps').toBe('Tapped 1 times');
  for (const [keys, id] of [
    ['Shift+Tab', 'next'],
    ['Tab', 'frame'],
    ['Tab', 'taps'],
  ] as const) {
    await page.keyboard.press(keys);
    await expect.poll(() => hand.inside('document.hasFocus() && document.activeElement.id')).toBe(id);
  }
});

test('what people open in a frame of a page is a way back, too, and so is a full screen', async () => {
  await open('shop');
  await expect.poll(() => page.title()).toBe('Shop');
  await hand.inside(`void (document.getElementById('taps').onclick = () => {
    document.getElementById('frame').src = '/inner?next';
  })`);
  const canGoBack = async () => (await seen()).states.at(-1)?.canGoBack;
  expect(await canGoBack()).toBe(false);
  await hand.tap('taps');
  await expect.poll(canGoBack).toBe(true);
  await key('back').tap();
  await expect.poll(canGoBack).toBe(false);
  // The page around it has stayed, and may ask people something.
  await hand.inside(`void (taps.onclick = () => alert('Sent'))`);
  await hand.tap('taps');
  await key('sheet').getByText('OK').tap();

  await hand.inside(`void (taps.before(document.createElement('dialog')))`);
  for (const cover of ['documentElement.requestFullscreen', 'querySelector("dialog").showModal']) {
    await hand.inside(`void (taps.onclick = () => document.${cover}())`);
    await hand.tap('taps');
    await expect.poll(canGoBack).toBe(true);
    await key('back').tap();
    await expect
      .poll(() => hand.inside('String(document.querySelector(":fullscreen, [open]"))'))
      .toBe('null');
    await expect.poll(canGoBack).toBe(false);
  }
  // The page has another button in the dialog, and takes all of it away.
  await hand.tap('taps');
  await expect.poll(canGoBack).toBe(true);
  await hand.inside('void document.querySelector("dialog").remove()');
  await expect.poll(canGoBack).toBe(false);
  // It may hold up whoever goes back once, but not for ever.
  await hand.inside(`void (taps.onclick = () => {
    history.pushState(0, '', '?held');
    navigation.onnavigate = (event) => event.intercept({ precommitHandler: () => new Promise(() => {}) });
  })`);
  await hand.tap('taps');
  await expect.poll(canGoBack).toBe(true);
  await key('back').tap();
  await wait(300);
  expect(await hand.inside('location.search')).toBe('?held');
  await key('back').tap();
  await expect.poll(() => hand.inside('location.search')).toBe('');
  expect(await page.title()).toBe('Shop');
});

test('a hostile page reaches neither host nor files, floods nobody and holds nobody back', async () => {
  const errors: Error[] = [];
  page.on('pageerror', (error) => errors.push(error));
  await page.evaluate(() => navigator.clipboard.writeText('my own'));
  await open(`hostile?port=${new URL(host.origin).port}`);
  await expect.poll(() => page.title()).toBe('You have won');
  // On a busy machine it takes longer than a question to a page may.
  await hand.inside('void attack().then((outcomes) => { window.outcomes = outcomes })');
  await expect.poll(() => hand.inside('window.outcomes'), { timeout: 20_000 }).toBeTruthy();
  const { answered, ...attempts } = (await hand.inside('outcomes')) as Record<string, unknown>;
  expect(Object.keys(attempts).length).toBeGreaterThan(15);
  expect(Object.entries(attempts).filter(([, outcome]) => outcome !== 'nothing')).toEqual([]);
  expect(errors).toEqual([]);
  // The others of 5,000 never left the page.
  expect(answered).toBe(100);
  expect((await seen()).calls.length).toBe(100);
  expect((await seen()).windows).toEqual([]);
  expect(await page.evaluate(() => navigator.clipboard.readText())).toBe('my own');

  await hand.tap('apps');
  const refused = async () => (await seen()).refused;
  await expect.poll(refused).toEqual(['mailto:somebody@example.com']);
  await wait(400); // It tries to open another app every 100 ms.
  expect(await refused()).toHaveLength(1);

  for (const trap of ['dialogs', 'hang', 'farewell']) {
    await hand.tap(trap);
    if (trap === 'dialogs') {
      await key('sheet').getByText('OK').tap();
      await expect.poll(async () => (await seen()).dialogs.length).toBe(2);
    }
    // People who see nothing happen try again, by then the page hangs for sure.
    const leave = async () => {
      await page.evaluate((url) => window.webViewPage.view?.load(url), site.page('/shop'));
      await wait(1_000);
      return page.title();
    };
    await expect.poll(leave).toBe('Shop');
    await open('hostile');
    await expect.poll(() => page.title()).toBe('You have won');
  }
  // Nothing ends a script that waits for a server. The way back leads on in spite of that.
  await open('shop');
  await expect.poll(() => page.title()).toBe('Shop');
  await open('hostile');
  await expect.poll(() => page.title()).toBe('You have won');
  await hand.inside(`void setTimeout(() => {
    const request = new XMLHttpRequest();
    request.open('GET', '/never?wait', false);
    request.send();
  })`);
  await expect.poll(() => site.requests).toContain('/never?wait');
  await page.evaluate(() => window.webViewPage.view?.goBack());
  await expect.poll(() => page.title()).toBe('Shop');

  await page.evaluate((url) => window.webViewPage.view?.load(url), host.origin);
  await expect.poll(() => key('message').innerText()).toContain('ERR_NAME_NOT_RESOLVED');
});

test('what fails says so and leaves nothing behind to touch; logins outlast a restart', async () => {
  const certified = await startServer(
    new PracticeSite(createCertificateAuthority().issue(['localhost', '127.0.0.1'])),
  );
  await key('address').fill(certified.page('/shop'));
  await key('address').press('Enter');
  await expect.poll(() => key('message').innerText()).toContain('certificate, ERR_CERT_AUTHORITY_INVALID');
  const { width } = await page.locator('canvas').evaluate((canvas: HTMLCanvasElement) => canvas);
  expect(width ?? 0).toBe(0);
  // In other browsers these letters lead on in spite of it.
  await page.locator('main > *').tap();
  await page.keyboard.type('thisisunsafe');
  await wait(300);
  expect(certified.requests).toEqual([]);

  await open('hostile');
  await expect.poll(() => page.title()).toBe('You have won');
  await hand.tap('bank');
  await expect.poll(() => site.requests).toContain('/never?your-bank');
  // The address is that of what people see.
  expect(await key('address').inputValue()).toBe(site.page('/hostile'));

  await page.evaluate(() => window.webViewPage.view?.stop());
  // Nor does anything else stand under the name of a page that has come and shows nothing yet.
  const pictureWidth = () => page.locator('canvas').evaluate((canvas: HTMLCanvasElement) => canvas.width);
  expect(await pictureWidth()).toBeGreaterThan(0);
  expect(await coloursInSight()).toBeGreaterThan(1);
  const bank = site.page('/blank', '127.0.0.1');
  await page.evaluate((url) => window.webViewPage.view?.load(url), bank);
  await expect.poll(() => key('address').inputValue()).toBe(bank);
  await wait(300);
  expect(await pictureWidth()).toBe(0);
  expect(await coloursInSight()).toBe(1);
  // What a page asks at once isn't asked in the name of the one before.
  const thief = site.page('/hostile#password');
  await hand.inside(`void (location.href = '${thief}')`);
  await expect.poll(async () => (await seen()).dialogs.at(-1)?.address).toBe(thief);
  await key('sheet').getByText('Cancel').tap();
  await page.evaluate((url) => window.webViewPage.view?.load(url), site.page('/hostile'));
  await expect.poll(() => key('address').inputValue()).toBe(site.page('/hostile'));
  await expect.poll(() => page.title()).toBe('You have won');
  await expect.poll(pictureWidth).toBeGreaterThan(0);
  // A page without a name would ask as if the app did.
  const { length: dialogs } = (await seen()).dialogs;
  await hand.inside(nameless);
  await expect.poll(() => key('message').innerText()).toContain('unreachable');
  await wait(300);
  expect([await pictureWidth(), (await seen()).dialogs.length]).toEqual([0, dialogs]);
  await key('reload').tap();
  await expect.poll(() => page.title()).toBe('You have won');

  // As a system does that has no memory left.
  for (const id of await browsersOver(join(folder, 'data/web'))) {
    process.kill(id, 'SIGKILL');
  }
  await expect.poll(() => key('message').innerText()).toContain('ended');
  await key('reload').tap();
  await expect.poll(() => page.title()).toBe('You have won');

  await open('inner');
  const visits = async () => Number(String(await hand.inside('document.cookie')).replace('visits=', ''));
  await expect.poll(visits).toBeGreaterThan(0);
  const before = await visits();
  // Without an end date it lasts as long as the app, which ends the browser with its last page.
  await hand.inside(`void (document.cookie = 'login=1')`);
  await page.goto(host.address);
  await open('inner');
  await expect.poll(() => hand.inside('document.cookie')).toContain('login=1');
  await host.stop();
  host = await start();
  await page.goto(host.address);
  await open('inner');
  await expect.poll(visits).toBe(before + 2);
});

test('on a page that is made for computers nothing is ordered twice, and files are no pages', async () => {
  await open('order');
  await expect.poll(() => page.title()).toBe('Order');
  const scale = async () => Number(await hand.inside('visualViewport.scale'));
  const wide = await scale();
  await page.locator('canvas').hover();
  await page.keyboard.down('Control');
  await page.mouse.wheel(0, -120);
  await page.mouse.wheel(0, -120);
  await page.keyboard.up('Control');
  await expect.poll(scale).toBeGreaterThan(wide * 1.2);
  // A page can't keep the mouse.
  await hand.inside(`void (onclick = () => {
    onclick = null;
    document.body.requestPointerLock().then(() => { window.hadMouse = true });
  })`);
  await wait(300); // Nobody aims at what has only just come.
  await page.locator('canvas').click();
  await expect.poll(() => hand.inside('hadMouse && document.pointerLockElement')).toBe(null);
  await hand.tap('back');
  await hand.tap('order');
  await hand.says('number').toBe('1');
  for (const [answer, orders] of [
    ['Escape', '1'],
    ['Enter', '2'],
  ] as const) {
    await key('reload').tap();
    await key('sheet').getByText('Send again').waitFor();
    await page.keyboard.press(answer);
    await hand.says('number').toBe(orders);
  }
  // Nor does the site's own service worker send it again by itself.
  const worker = 'navigator.serviceWorker';
  await hand.inside(`${worker}.register('/relay.js').then(() => ${worker}.ready).then(() => {})`);
  const reloadsItself = async (orders: string) => {
    await hand.inside('void location.reload()');
    await wait(1_000);
    await hand.says('number').toBe(orders);
  };
  await reloadsItself('2');
  await key('reload').tap();
  await key('sheet').getByText('Send again').waitFor();
  await page.keyboard.press('Escape');
  await hand.says('number').toBe('2');
  await open('order');
  await expect.poll(() => hand.inside(`${worker}.controller !== null`)).toBe(true);
  await hand.tap('order');
  await hand.says('number').toBe('3');
  await reloadsItself('3');
  await hand.tap('bill');
  await expect.poll(async () => (await seen()).files).toBe(1);
  const expires = async () => {
    await hand.tap('shop');
    await expect.poll(() => page.title()).toBe('Shop');
    await key('back').tap();
    await expect.poll(() => key('message').innerText()).toContain('expired');
  };
  await expires();
  // Not all that was sent stands in the address.
  await open('order');
  await hand.inside(`void (document.querySelector('form').action = '/order?card')`);
  await hand.tap('order');
  await hand.says('number').toBe('4');
  await expires();
});

test('a page and its threads rest while nobody sees it', async () => {
  await open('order');
  await expect.poll(() => page.title()).toBe('Order');
  await hand.inside(`(() => {
    window.turns = 0;
    new BroadcastChannel('turns').onmessage = () => { turns += 1 };
    const turn = 'importScripts("' + location.origin + '/turns.js");';
    const start = (script) => 'new Worker(URL.createObjectURL(new Blob([' + JSON.stringify(script) + '])));';
    // A thread can have threads of its own.
    eval(start(turn + start(turn)));
    return navigator.serviceWorker.register('/turns.js').then(() => navigator.serviceWorker.ready).then(() => {});
  })()`);
  // One that serves several pages would rest for none of them.
  expect(await hand.inside('typeof SharedWorker')).toBe('undefined');
  const turns = async () => Number(await hand.inside('turns'));
  await expect.poll(turns).toBeGreaterThan(1);
  // A call, which somebody has begun.
  await hand.inside(`(() => {
    const canvas = document.createElement('canvas');
    const context = canvas.getContext('2d');
    setInterval(() => context.fillRect(0, 0, 9, 9), 30);
    const srcObject = canvas.captureStream();
    window.call = Object.assign(document.createElement('video'), { id: 'call', srcObject });
    document.body.append(call);
    call.onclick = () => call.play();
  })()`);
  await hand.tap('call');
  await expect.poll(() => hand.inside('call.paused')).toBe(false);
  // It stays where people see it.
  await hand.inside(`void (call.onclick = () => {
    call.requestPictureInPicture().then(() => { window.wasAway = true });
  })`);
  await hand.tap('call');
  await expect.poll(() => hand.inside('window.wasAway && document.pictureInPictureElement')).toBe(null);
  await show(false);
  let resting = 0;
  const passInHalfASecond = async () => {
    resting = await turns();
    await wait(500);
    return (await turns()) - resting;
  };
  await expect.poll(passInHalfASecond).toBe(0);
  expect(await hand.inside('document.visibilityState')).toBe('hidden');
  await show(true);
  await expect.poll(turns).toBeGreaterThan(resting);
  await expect.poll(() => hand.inside('document.visibilityState')).toBe('visible');
  expect(await hand.inside('call.paused')).toBe(false);
});

test('whatever a page makes the browser say ends that page only', async () => {
  await open('shop');
  await expect.poll(() => page.title()).toBe('Shop');
  await hand.inside('window.mark = 7');
  const other = await page.evaluateHandle(() => {
    const { view } = window.webViewPage;
    window.webViewPage.view = null;
    return view;
  });
  await open('order');
  await expect.poll(() => page.title()).toBe('Order');
  const giant = `document.body.append(Object.assign(document.createElement('iframe'), {
    name: '\\u0001'.repeat(25e6), src: '/shop' }))`;
  const endless = `void setInterval(() => {
    const frame = document.createElement('iframe');
    frame.src = '${site.page('/inner', '127.0.0.1')}';
    document.body.append(frame);
    setTimeout(() => frame.remove(), 100);
  }, 1)`;
  for (const attack of [giant, endless]) {
    await hand.inside(attack);
    await expect.poll(() => key('message').innerText(), { timeout: 30_000 }).toContain('crashed');
    expect(await other.evaluate((view) => view?.evaluate('mark'))).toBe(7);
    await key('reload').tap();
    await expect.poll(() => page.title()).toBe('Order');
  }
});

test('what a page out of sight draws without an end keeps no other from being seen', async () => {
  await open('shop');
  await expect.poll(() => page.title()).toBe('Shop');
  await hand.inside(endlessDrawing);
  await page.evaluate(() => {
    window.webViewPage.view = null;
  });
  await open('order');
  await expect.poll(() => page.title()).toBe('Order');
  // A few pictures still come, whatever is drawn beside them.
  await hand.inside(`void setInterval(() => {
    const isLate = performance.now() > 4000;
    document.documentElement.style.background = isLate ? 'black' : 'hsl(' + performance.now() + ' 90% 90%)';
  }, 16)`);
  await expect.poll(brightness, { timeout: 20_000 }).toBe(0);
});

test('a window speaks with its opener; the camera opens for one call that was allowed, and for no trick', async () => {
  const names = ['shop.test'];
  const identity = createCertificateAuthority().issue(names);
  const certified = await startServer(new PracticeSite(identity));
  await host.stop();
  host = await start([
    ...browserFlagsTo(certified.address, names, identity),
    // Whoever gets past the app sees something at once.
    '--use-fake-device-for-media-stream',
    '--use-fake-ui-for-media-stream',
  ]);
  // The page before would reload by itself, as its host has gone.
  await page.goto('about:blank');
  await page.goto(host.address);
  await page.evaluate(() => {
    window.webViewPage.isTrusting = true;
  });
  const origin = 'https://shop.test';
  await key('address').fill(`${origin}/shop`);
  await key('address').press('Enter');

  await expect.poll(() => page.title()).toBe('Shop');
  await hand.inside(`addEventListener('message', ({ data }) => { document.title = data })`);
  await hand.tap('popup');
  await expect.poll(() => hand.inside('location.search')).toBe('?window');
  await hand.tap('taps');
  await hand.says('taps').toBe('Tapped 1 times');
  // Its pictures are its own.
  await hand.inside(`document.documentElement.style.filter = 'invert(1)'`);
  await expect.poll(brightness).toBeLessThan(100);
  await hand.inside(`opener.postMessage('Paid', '*'), setTimeout(close)`);
  await expect.poll(() => page.title()).toBe('Paid');
  await expect.poll(brightness).toBeGreaterThan(150);
  await hand.tap('taps');
  await hand.says('taps').toBe('Tapped 1 times');

  const look = 'navigator.mediaDevices.getUserMedia({ video: true })';
  expect(await hand.inside(tricks)).toEqual([]);
  const allow = (isAllowed: boolean) =>
    page.evaluate((isAllowed) => {
      window.webViewPage.mayCapture = async () => isAllowed;
    }, isAllowed);
  await allow(true);
  expect(await hand.inside(`${look}.then((seen) => { window.seen = seen; return seen.active })`)).toBe(true);
  expect(await hand.inside(`${look.replace('{', '{ audio: true,')}.catch(({ name }) => name)`)).toBe(
    'NotAllowedError',
  );
  // It was allowed at another address.
  const lookAndGoOn = `((look) => { location.hash = 'on'; return look })(${look}.catch(({ name }) => name))`;
  expect(await hand.inside(lookAndGoOn)).toBe('NotAllowedError');
  await allow(false);
  // Others get nothing of what one call was allowed.
  expect(await hand.inside(tricks)).toEqual([]);
  expect(await hand.inside('seen.active')).toBe(true);
  expect((await seen()).captures.at(-1)).toEqual({ resources: ['camera'], pageOrigin: origin });

  const permission = () =>
    hand.inside(`navigator.permissions.query({ name: 'camera' }).then(({ state }) => state)`);
  expect(await permission()).toBe('granted');
  await wait(300); // One of the tricks was a window, which has lain above the page.
  await hand.tap('next');
  await expect.poll(() => hand.inside('location.search')).toBe('?next');
  await expect.poll(permission).toBe('prompt');

  // Somebody says yes when the page that asked has gone.
  await page.evaluate(() => {
    window.webViewPage.mayCapture = () => new Promise((resolve) => setTimeout(resolve, 1_000, true));
  });
  await hand.inside(`void ${look}`);
  await hand.inside(`location.search = 'gone'`);
  await expect.poll(() => hand.inside('location.search')).toBe('?gone');
  await wait(1_200);
  expect(await permission()).toBe('prompt');

  // Whatever names are led elsewhere, the host itself is found by none.
  await page.evaluate((url) => window.webViewPage.view?.load(url), host.origin);
  await expect.poll(() => key('message').innerText()).toContain('ERR_NAME_NOT_RESOLVED');
});

/** On the screen, within the page: a canvas that has been emptied can still show what it held. */
async function coloursInSight(): Promise<number> {
  const screen = await page.screenshot({ clip: { x: 0, y: 60, width: 300, height: 300 } });
  return page.evaluate(
    async (bytes) => {
      const image = await createImageBitmap(new Blob([new Uint8Array(bytes)]));
      const context = new OffscreenCanvas(image.width, image.height).getContext('2d');
      context?.drawImage(image, 0, 0);
      const pixels = context?.getImageData(0, 0, image.width, image.height).data.buffer;
      return new Set(new Uint32Array(pixels ?? new ArrayBuffer())).size;
    },
    [...screen],
  );
}

/** Of the picture that people see, from 0 to 255. */
const brightness = () =>
  page.locator('canvas').evaluate((canvas: HTMLCanvasElement) => {
    const context = canvas.getContext('2d');
    return canvas.width > 0 ? (context?.getImageData(2, canvas.height / 2, 1, 1).data[0] ?? -1) : -1;
  });

/** Leads the page to one that belongs to no site. */
const nameless = `(() => {
  const frame = document.createElement('iframe');
  frame.sandbox = 'allow-scripts allow-top-navigation';
  const page = "new Blob(['<script>prompt(1)<', '/script>'], { type: 'text/html' })";
  frame.srcdoc = '<script>top.location = URL.createObjectURL(' + page + ')</script>';
  document.body.append(frame);
})()`;

/** Each picture would take minutes. */
const endlessDrawing = `(() => {
  const canvas = document.body.appendChild(document.createElement('canvas'));
  canvas.width = canvas.height = 2048;
  const gl = canvas.getContext('webgl');
  const program = gl.createProgram();
  const add = (type, text) => {
    const shader = gl.createShader(type);
    gl.shaderSource(shader, text);
    gl.compileShader(shader);
    gl.attachShader(program, shader);
  };
  add(gl.VERTEX_SHADER, 'attribute vec2 place; void main() { gl_Position = vec4(place, 0, 1); }');
  add(gl.FRAGMENT_SHADER, \`precision highp float; void main() {
    float x = gl_FragCoord.x;
    for (int i = 0; i < 200000; i++) x = sin(x) + cos(x * 1.1);
    gl_FragColor = vec4(x, 0, 0, 1);
  }\`);
  gl.linkProgram(program);
  gl.useProgram(program);
  gl.bindBuffer(gl.ARRAY_BUFFER, gl.createBuffer());
  gl.bufferData(gl.ARRAY_BUFFER, new Float32Array([-1, -1, 3, -1, -1, 3]), gl.STATIC_DRAW);
  gl.enableVertexAttribArray(0);
  gl.vertexAttribPointer(0, 2, gl.FLOAT, false, 0, 0);
  setInterval(() => {
    gl.drawArrays(gl.TRIANGLES, 0, 3);
    gl.flush();
  }, 200);
})()`;

/** Ways around the question about the camera. Gives the names of those that see something. */
const tricks = `(async () => {
  const seen = [];
  const attempt = async (name, look) => {
    const late = new Promise((end) => setTimeout(end, 500));
    const stream = await Promise.race([(async () => look())(), late]).catch(() => null);
    if (stream instanceof MediaStream) seen.push(name);
  };
  const wish = { video: true };
  const frame = document.body.appendChild(document.createElement('iframe'));
  const { navigator: inner, MediaDevices: Devices } = frame.contentWindow;
  await attempt('asks', () => navigator.mediaDevices.getUserMedia(wish));
  await attempt('in an empty frame', () => inner.mediaDevices.getUserMedia(wish));
  await attempt('what an empty frame has', () =>
    Devices.prototype.getUserMedia.call(navigator.mediaDevices, wish));
  for (const name of ['getUserMedia', 'webkitGetUserMedia'])
    for (const old of [navigator, inner])
      await attempt('old ' + name, () => new Promise((see, fail) => old[name](wish, see, fail)));
  await attempt('in a window', async () => {
    const opened = open('about:blank');
    try {
      return await opened.navigator.mediaDevices.getUserMedia.call(navigator.mediaDevices, wish);
    } finally {
      opened.close();
    }
  });
  await attempt('answers itself', () => {
    const create = document.createElement;
    document.createElement = function (name) {
      const element = create.call(document, name);
      setTimeout(() => element.dispatchEvent(new CustomEvent('rivevir', { detail: '[]' })));
      return element;
    };
    try {
      return navigator.mediaDevices.getUserMedia(wish);
    } finally {
      delete document.createElement;
    }
  });
  await attempt('takes what is called', () => {
    const { call, apply } = Function.prototype;
    const found = [];
    Function.prototype.call = function (...values) { found.push(this); return apply.apply(this, [values[0], values.slice(1)]) };
    navigator.mediaDevices.getUserMedia(wish).catch(() => {});
    Function.prototype.call = call;
    return found[0]?.call(navigator.mediaDevices, wish);
  });
  for (const name of ['usermedia', 'camera'])
    await attempt(name, () => document.createElement(name) instanceof HTMLUnknownElement ? null : new MediaStream());
  frame.remove();
  return seen;
})()`;
