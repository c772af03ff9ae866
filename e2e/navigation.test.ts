/*
 * Tries out routing and overlays in a real browser, on a small page made for it. That page offers
 * its router, sheets, dialogs and snack bars as window.actions, which the tests call beside real
 * clicks, keys and touches. Server and browser are shared, while each test gets a new page and
 * fails if an uncaught error was thrown there. What an overlay was closed with is read from the
 * title, and the focus from the active element.
 */
import type { Browser, Locator, Page } from 'playwright-core';
import { afterAll, afterEach, beforeAll, beforeEach, describe, expect, test } from 'vitest';
import type { HostServer } from '../host/page/host_server';
import { launchBrowser } from './driver/browser';
import { pullDown } from './driver/pull_down';
import { servePage } from './driver/serve_page';

let server: HostServer;
let browser: Browser;
let page: Page;
const errors: Error[] = [];

beforeAll(async () => {
  [server, browser] = await Promise.all([servePage('e2e/navigation_page'), launchBrowser()]);
});
afterAll(async () => {
  await browser.close();
  await server.close();
});

beforeEach(async () => {
  // Positions in the tests rest on this size, such as 780 for the screen's lower edge. Without
  // hasTouch, Playwright refuses to tap.
  page = await browser.newPage({ viewport: { width: 390, height: 780 }, hasTouch: true });
  page.on('pageerror', (error) => errors.push(error));
  await page.goto(server.origin);
  await heading('Home').waitFor();
});
afterEach(async () => {
  await page.close();
  // Taking the errors out empties the shared list, so those of one test are not counted against
  // the next.
  expect(errors.splice(0)).toEqual([]);
});

const key = (name: string) => page.getByTestId(name);
/** A page's title where a person can reach the page. */
const heading = (name: string) => page.locator('h1:not([inert] *)', { hasText: name });
/**
 * Names the focused element by its data-key, else its data-route, else its role: "open_send" for a
 * button, "shell" for a page, "dialog" for a sheet. It returns a poll, which does nothing until a
 * matcher is called on it and awaited.
 */
const focused = () =>
  expect.poll(() =>
    page.evaluate(() => {
      const { key, route } = (document.activeElement as HTMLElement).dataset;
      return key ?? route ?? document.activeElement?.role;
    }),
  );
const location = () => page.evaluate(() => `${window.actions.router.location.value}`);
/** What an overlay or page was closed with, as it stands in the page's title. */
const result = () => expect.poll(() => page.title());

describe('the system back', () => {
  const back = () => page.evaluate(() => history.back());

  test('the browser’s back button closes pages, one for each press, and never leaves the app', async () => {
    await key('open_send').click();
    await heading('Send').waitFor();
    await page.evaluate(() => void window.actions.router.push('/history'));
    await heading('History').waitFor();
    await back();
    await heading('Send').waitFor();
    await back();
    await heading('Home').waitFor();

    // All four calls are made in one task, so the steps back are asked for before either page has
    // had time to come up. Two pushes and two steps back must still end at Home.
    await page.evaluate(() => {
      void window.actions.router.push('/send');
      void window.actions.router.push('/history');
      history.back();
      history.back();
    });
    await heading('Home').waitFor();
    // Home is the last page by now, so these presses have nothing left to close. The pause gives
    // the page time to handle each one, as history.back() returns before anything has happened.
    for (let press = 0; press < 5; press += 1) {
      await back();
      await page.waitForTimeout(30);
    }
    await heading('Home').waitFor();
    expect(page.url()).toBe(`${server.origin}/`);
  });

  test('after a reload the back button still belongs to the app', async () => {
    await key('count').click();
    // The browser's history outlives a reload, while the page's scripts start anew, so the router
    // has to find its place in entries that it made before.
    await page.reload();
    await key('open_send').click();
    await back();
    await heading('Home').waitFor();
    expect(await page.evaluate(() => window.actions.router.routes.length)).toBe(1);
  });

  test('a page may refuse it and do something else', async () => {
    await page.evaluate(() => void window.actions.router.push('/steps'));
    await heading('Step 2').waitFor();
    // The page opens at its second step. The first press is spent on going back to Step 1 within
    // the page, and the second closes it.
    await page.keyboard.press('Escape');
    await heading('Step 1').waitFor();
    await page.keyboard.press('Escape');
    await heading('Home').waitFor();
  });
});

describe('pages', () => {
  test('the one below keeps its state and scroll position, is out of reach and gets the focus back', async () => {
    await key('count').click();
    await key('home_list').evaluate((list) => list.scrollTo(0, 300));
    await key('open_send').click();
    await heading('Send').waitFor();
    // The page below is hidden some time after the new heading can be reached, hence the poll.
    await expect.poll(() => page.locator('[data-route=shell]').getAttribute('data-hidden')).toBe('true');
    // The focus may go round in the upper page or leave the document, but no press may bring it
    // into the shell.
    for (let press = 0; press < 4; press += 1) {
      await page.keyboard.press('Tab');
      expect(await page.locator('[data-route=shell] :focus').count()).toBe(0);
    }
    await key('back').click();
    await heading('Home').waitFor();
    expect(await key('count').textContent()).toBe('Count 1');
    expect(await key('home_list').evaluate((list) => list.scrollTop)).toBe(300);
    await focused().toBe('open_send');
  });

  test('a text field gets the focus back from real keys alone, as a tap would open the keyboard again', async () => {
    await key('home_field').fill('monero');
    await page.evaluate(() => void window.actions.router.push('/send'));
    await heading('Send').waitFor();
    await page.keyboard.press('Escape');
    await heading('Home').waitFor();
    await focused().toBe('home_field');
    expect(await key('home_field').inputValue()).toBe('monero');

    await page.evaluate(() => void window.actions.router.push('/send'));
    // The Send page closed above may still be on its way out, so the one that is not inert is
    // meant. Here a click closes it, not a key.
    await page.locator('[data-route=send]:not([inert]) [data-key=back]').click();
    await heading('Home').waitFor();
    // After a click the page itself gets the focus and not its text field, so no keyboard would
    // come up.
    await focused().toBe('shell');
  });

  test('two quick presses on “Back” close two pages, and nothing else that has just come can be pressed', async () => {
    await page.evaluate(() => {
      void window.actions.router.push('/send');
      void window.actions.router.push('/history');
    });
    // The second press comes before History is gone, and still has to close Send below it.
    await page.locator('[data-route=history] [data-key=back]').dblclick();
    await heading('Home').waitFor();

    await page.clock.install();
    await page.evaluate(() => void window.actions.sheet());
    await key('done').click({ trial: true });
    // Time jumps ahead and then stands still. What waits for a timer after the click below
    // therefore waits until runFor moves the clock, and both states can be looked at without a
    // race.
    await page.clock.pauseAt(Date.now() + 60_000);
    // Measured before the click, because the button goes away with the sheet and the same point is
    // examined afterwards.
    const { x = 0, y = 0 } = (await key('done').boundingBox()) ?? {};
    await page.mouse.click(x + 20, y + 20);
    await result().toBe('"done"');
    // Tells whether the topmost element at the clicked point belongs to a page. Right after the
    // sheet has closed it must not, so that a second press can't hit what lies below.
    const isInReach = () =>
      page.evaluate(([x, y]) => !!document.elementFromPoint(x, y)?.closest('[data-route]'), [
        x + 20,
        y + 20,
      ] as const);
    expect(await isInReach()).toBe(false);
    await page.clock.runFor(300); // From the frame on in which people can see it.
    expect(await isInReach()).toBe(true);
  });

  test('the branches of the shell keep their state', async () => {
    await key('count').click();
    await key('tab_1').click();
    await heading('Network').waitFor();
    expect(await location()).toBe('/network');
    // Inert pages don't count in heading, so 0 means that Home is out of reach, even if it is
    // still in the document.
    expect(await heading('Home').count()).toBe(0);
    await key('tab_0').click();
    await heading('Home').waitFor();
    expect(await key('count').textContent()).toBe('Count 1');
  });

  // Each row has the setting, the duration in ms and the first keyframe's transform. With reduced
  // motion the page takes 100 ms and isn't moved, so there is no transform.
  test.each([
    ['no-preference', 300, 'translateY(100%)'],
    ['reduce', 100, undefined],
  ] as const)('slides up; reduced motion: %s', async (reducedMotion, duration, transform) => {
    await page.emulateMedia({ reducedMotion });
    const motion = await page.evaluate(async () => {
      void window.actions.router.push('/steps');
      // A frame after the push the page's element is there and its animation still runs;
      // getAnimations would no longer list one that had finished.
      await new Promise(requestAnimationFrame);
      const [animation] = document.querySelector('[data-route=steps]')?.getAnimations() ?? [];
      const effect = animation?.effect as KeyframeEffect;
      return { duration: effect.getTiming().duration, transform: effect.getKeyframes()[0]?.transform };
    });
    expect(motion).toEqual({ duration, transform });
    await heading('Step 2').waitFor();
  });
});

describe('overlays', () => {
  test('a sheet takes the focus, gives its result, and gives the focus back', async () => {
    await key('count').focus();
    await page.evaluate(() => void window.actions.sheet());
    await page.getByRole('dialog', { name: 'Swap' }).waitFor();
    await focused().toBe('dialog');
    expect(await heading('Home').count()).toBe(0);
    expect(await location()).toBe('/');
    await key('done').click();
    await result().toBe('"done"');
    await focused().toBe('count');
  });

  test('a tap outside closes a sheet, unless that is not dismissible', async () => {
    await page.evaluate(() => void window.actions.sheet({ dismissible: false }));
    await key('done').waitFor();
    await page.mouse.click(100, 50);
    await key('done').waitFor();
    // Being not dismissible holds for the tap outside alone: Escape closes the sheet all the same.
    await page.keyboard.press('Escape');
    await key('done').waitFor({ state: 'detached' });

    await page.evaluate(() => void window.actions.sheet());
    // What has only just come can't be closed yet.
    await key('modal_barrier').click({ position: { x: 100, y: 50 } });
    await key('done').waitFor({ state: 'detached' });
  });

  test('however many lie on each other, the page below is darkened once', async () => {
    /** The share of its light that the page keeps, once all is at rest. */
    const light = () =>
      page.evaluate(async () => {
        // An animation that is cancelled rejects its promise, which must not end the measurement,
        // so allSettled is used here.
        await Promise.allSettled(document.getAnimations().map(({ finished }) => finished));
        const barriers = [...document.querySelectorAll('[data-key=modal_barrier]')];
        return barriers.reduce((light, { parentElement }) => {
          const color = parentElement && getComputedStyle(parentElement).backgroundColor;
          // Reads the last number of a colour such as rgba(0, 0, 0, 0.6): 1 - 0.6 lets 0.4 of the
          // light through. A second barrier with 0 leaves it at 0.4, while one with 0.6 again
          // would make it 0.16.
          return light * (1 - Number(color?.match(/, ([\d.]+)\)/)?.[1]));
        }, 1);
      });
    await page.evaluate(() => void window.actions.sheet());
    await key('done').waitFor();
    const alone = await light();
    expect(alone).toBeLessThan(0.5);
    await page.evaluate(() => void window.actions.sheet());
    // Counted first, as otherwise the light could be measured before the second sheet is there.
    await expect.poll(() => key('done').count()).toBe(2);
    expect(await light()).toBe(alone);
    await key('done').last().click();
    await expect.poll(() => key('done').count()).toBe(1);
    expect(await light()).toBe(alone);
  });

  test('a tap counts also right after a swipe beside the sheet, as by someone who was pulling the page down', async () => {
    await page.evaluate(() => void window.actions.sheet());
    await key('done').tap({ trial: true }); // Waits until it rests.
    await pullDown({ page });
    await key('done').tap();
    await result().toBe('"done"');
  });

  test('going elsewhere removes them, but not a snack bar', async () => {
    await page.evaluate(() => {
      window.actions.snackBars.show('Rescanning');
      void window.actions.sheet();
      void window.actions.dialog();
      // This comes in the same task as the opening of the sheet and the dialog, so both must go
      // even though they have only just been asked for.
      window.actions.router.go('/network');
    });
    await heading('Network').waitFor();
    await expect.poll(() => page.getByRole('dialog').count()).toBe(0);
    expect(await page.getByRole('status').textContent()).toBe('Rescanning');
  });

  test('sheets lie over snack bars, but what is said while one is open can be read and hides no button', async () => {
    const bar = page.getByRole('status');
    const bottomOf = async (element: Locator) => {
      const box = await element.boundingBox();
      return (box?.y ?? 0) + (box?.height ?? 0);
    };
    await page.evaluate(() => window.actions.snackBars.show('Not an address', { durationMs: 60_000 }));
    const tabs = await page.locator('nav').boundingBox();
    await expect.poll(() => bottomOf(bar)).toBe(tabs?.y);
    await page.evaluate(() => document.documentElement.style.setProperty('--keyboard-height', '300px'));
    // The variable stands in for an open keyboard: 780 - 300 leaves 480 for the bar's lower edge.
    expect(await bottomOf(bar)).toBe(480);
    await page.evaluate(() => document.documentElement.style.removeProperty('--keyboard-height'));
    await page.evaluate(() => void window.actions.router.push('/send'));
    // Send has no tabs to stay clear of, so the bar goes down to the screen's edge. Going back
    // lifts it onto the tabs again.
    await expect.poll(() => bottomOf(bar)).toBe(780);
    await key('back').click();
    await expect.poll(() => bottomOf(bar)).toBe(tabs?.y);

    await page.evaluate(() => void window.actions.sheet());
    // The bar is still showing here. Playwright clicks when nothing else would catch the press, so
    // this also proves that the bar doesn't cover the button.
    await key('done').click();
    await result().toBe('"done"');
    await key('done').waitFor({ state: 'detached' });

    // Unlike the bar above, this one is shown after the sheet was asked for, and so it has to
    // stand above the sheet's upper edge.
    await page.evaluate(() => {
      void window.actions.sheet();
      window.actions.snackBars.clear();
      window.actions.snackBars.show('Now using node 2');
    });
    await key('done').waitFor();
    expect(await bottomOf(bar)).toBeLessThan((await page.getByRole('dialog').boundingBox())?.y ?? 0);
    const text = await bar.getByText('Now using node 2').boundingBox();
    // elementFromPoint gives the topmost element, so the bar is readable at this point if it
    // contains that element.
    const isSeen = ([x, y]: readonly [number, number]) =>
      document.querySelector('[role=status]')?.contains(document.elementFromPoint(x, y));
    expect(await page.evaluate(isSeen, [(text?.x ?? 0) + 20, (text?.y ?? 0) + 20] as const)).toBe(true);
  });

  test('nothing gets past a barrier until the work has ended', async () => {
    await page.evaluate(() => {
      const end = window.actions.barrier();
      // A function can't be handed out of the page by evaluate, so the end of the work is tied to
      // an event that a later call dispatches.
      addEventListener('work-ended', end);
      void window.actions.router.push('/send');
    });
    await page.getByText('Switching').waitFor();
    await page.evaluate(() =>
      window.actions.snackBars.show('Failed', { action: { label: 'Try again', onPressed() {} } }),
    );
    expect(await page.getByRole('button', { name: 'Try again' }).isDisabled()).toBe(true);
    await page.keyboard.press('Escape');
    await page.evaluate(() => history.back());
    await page.mouse.click(20, 20);
    // Send was pushed behind the barrier, so its heading can't be reached yet. Escape, the
    // browser's back and the click must not have changed that, nor closed Send, which appears once
    // the work ends.
    expect(await heading('Send').count()).toBe(0);
    await page.evaluate(() => dispatchEvent(new Event('work-ended')));
    await heading('Send').waitFor();
  });

  test('a menu is used by keys', async () => {
    await key('coin').click();
    await page.getByRole('menu', { name: 'Coin' }).waitFor();
    await page.keyboard.press('ArrowUp');
    await page.keyboard.press('ArrowUp');
    await page.keyboard.press('Enter');
    await expect.poll(() => key('coin').textContent()).toBe('Bitcoin');
  });

  test('a menu stays with its control in a window that is wider than the app', async () => {
    await page.setViewportSize({ width: 1000, height: 700 });
    await key('coin').click();
    const menu = page.getByRole('menu');
    await menu.waitFor();
    const [control, box] = await Promise.all([key('coin').boundingBox(), menu.boundingBox()]);
    expect(box).toMatchObject({ x: control?.x, width: control?.width });
    // The menu begins 8 px below its control: one at 100 that is 48 high puts it at 156.
    expect(box?.y).toBe((control?.y ?? 0) + (control?.height ?? 0) + 8);
  });
});

describe('dragging a sheet', () => {
  /** Moves a finger up (negative) or down from the middle of an element, slowly enough to be no fling. */
  async function drag(element: Locator, ...distances: readonly number[]): Promise<void> {
    const box = await element.boundingBox();
    // Playwright's touchscreen can tap but not move a finger, so the touches are sent through
    // Chromium's DevTools protocol.
    const session = await page.context().newCDPSession(page);
    const x = (box?.x ?? 0) + (box?.width ?? 0) / 2;
    // Starts in the middle, but no more than 150 px below the upper edge: an element 700 high is
    // touched at 150, one 40 high at 20. A tall list is thus not touched beyond the screen's edge.
    let y = (box?.y ?? 0) + Math.min(box?.height ?? 0, 300) / 2;
    await session.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: [{ x, y }] });
    for (const distance of distances) {
      for (let step = 0; step < 10; step += 1) {
        // Ten small steps make up each distance, so -270 moves the finger up by 27 px at a time.
        y += distance / 10;
        await session.send('Input.dispatchTouchEvent', { type: 'touchMove', touchPoints: [{ x, y }] });
        await page.waitForTimeout(8);
      }
    }
    // The finger rests before it is lifted, so that its speed has died down and the distance alone
    // decides.
    await page.waitForTimeout(100);
    await session.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
    await session.detach();
  }
  const dialog = () => page.getByRole('dialog');
  /** The sheet's upper edge, once it rests. */
  async function top(): Promise<number> {
    await dialog().evaluate((sheet) => Promise.all(sheet.getAnimations().map(({ finished }) => finished)));
    // A sheet without a box gives -1, which can't be taken for one that lies at the very top.
    return Math.round((await dialog().boundingBox())?.y ?? -1);
  }

  test('down closes it, a short way lets it return', async () => {
    await page.evaluate(() => void window.actions.sheet());
    const rest = await top();
    // 40 px are too few to close the sheet, and 250 px are enough. It then closes without a
    // result, which the title shows as null.
    await drag(dialog(), 40);
    expect(await top()).toBe(rest);
    await drag(dialog(), 250);
    await result().toBe('null');
    await dialog().waitFor({ state: 'detached' });
  });

  test('each tap right after it counts once, however late the page hears of them', async () => {
    await page.evaluate(() => void window.actions.sheet());
    await top();
    await drag(dialog(), 250);
    await dialog().waitFor({ state: 'detached' });
    await page.evaluate(() => {
      const button = document.createElement('button');
      button.style.cssText = 'position: fixed; inset: 0';
      let taps = 0;
      button.onclick = () => {
        taps += 1;
        document.title = `${taps}`;
      };
      document.body.append(button);
      // The timer lets evaluate return before the page is kept busy for 300 ms. Both taps can then
      // arrive while no handler runs, and must come out as 2: none swallowed, none counted twice.
      setTimeout(() => {
        const end = performance.now() + 300;
        while (performance.now() < end);
      });
    });
    await Promise.all([page.touchscreen.tap(195, 100), page.touchscreen.tap(195, 100)]);
    await page.waitForTimeout(200);
    await result().toBe('2');
  });

  test('one that is closed while it is dragged takes no other page with it', async () => {
    await page.evaluate(() => {
      void window.actions.router.push('/send');
      void window.actions.sheet();
    });
    await top();
    // Touches made by script let pop come exactly between the last move and the lifting of the
    // finger, with no other task in between.
    await dialog().evaluate((sheet) => {
      const touch = (type: string, ...heights: readonly number[]) => {
        const touches = heights.map(
          (clientY) => new Touch({ identifier: 1, target: sheet, clientX: 100, clientY }),
        );
        sheet.dispatchEvent(new TouchEvent(type, { touches, cancelable: true }));
      };
      touch('touchstart', 500);
      touch('touchmove', 510);
      // By now the finger has gone 250 px since the first move, as far as closes a sheet above.
      // The lifting must not close anything more, or Send would go too.
      touch('touchmove', 760);
      window.actions.router.pop();
      touch('touchend');
    });
    await dialog().waitFor({ state: 'detached' });
    expect(await location()).toBe('/send');
  });

  test('by its upper edge with a mouse', async () => {
    await page.evaluate(() => void window.actions.sheet());
    const rest = await top();
    // 15 px below the upper edge is where the sheet can be gripped; from there the mouse pulls it
    // down by 245 px.
    await page.mouse.move(195, rest + 15);
    await page.mouse.down();
    await page.mouse.move(195, rest + 260, { steps: 10 });
    await page.mouse.up();
    await result().toBe('null');
  });

  test('a half-open one opens, then its list scrolls; at the top of the list the sheet comes down again', async () => {
    await page.evaluate(() => void window.actions.listSheet());
    // Half-open, the sheet shows 468 of the screen's 780 px.
    expect(await top()).toBe(312);
    const list = key('sheet_list');
    // From 312 to 62 the sheet needs 250 px, so this drag is long enough to open it fully. The
    // next one can't lift it any further and scrolls the list instead.
    await drag(list, -270);
    expect(await top()).toBe(62);
    await drag(list, -200);
    expect(await top()).toBe(62);
    const scrolled = await list.evaluate((element) => element.scrollTop);
    expect(scrolled).toBeGreaterThan(100);

    // The first part of the way brings the list back to its top, and the 150 px left over pull the
    // sheet down from 62.
    await drag(list, scrolled + 150);
    expect(await list.evaluate((element) => element.scrollTop)).toBe(0);
    expect(await top()).toBeGreaterThan(150);
  });

  test('a half-open one stays where it is below a finger that taps what the screen’s edge cuts', async () => {
    await page.emulateMedia({ reducedMotion: 'reduce' });
    await page.evaluate(() => void window.actions.listSheet());
    const rest = await top();
    const y = await page.evaluate(() => {
      const button = document.createElement('button');
      button.style.cssText = 'display: block; width: 100%; height: 100px';
      button.onclick = () => {
        document.title = 'pressed';
      };
      // Puts a tall button into the row at the lower edge. If that row starts at 740, the button
      // reaches to 840 and is cut at 780; the tap lands 4 px below its top, on the part that
      // shows.
      document.elementFromPoint(195, 770)?.closest('li')?.replaceChildren(button);
      return button.getBoundingClientRect().top + 4;
    });
    expect(y).toBeLessThan(780);
    await page.touchscreen.tap(195, y);
    await result().toBe('pressed');
    // Pressing a button that is partly out of sight must not shift the sheet to bring it into
    // view.
    expect(await top()).toBe(rest);
  });
});
