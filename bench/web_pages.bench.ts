/*
 * Measures the app's browser at a width of 360: how soon a page's picture comes, how it keeps up
 * with taps and scrolling, and what memory eight tabs take. Web pages appear in the app as
 * pictures drawn on a canvas, so the timings wrap `drawImage` in the app's own page. Where a case
 * needs a page beforehand, `open` brings it up and lets it settle. The wrapper always goes in
 * before the input that is to be timed.
 */
import { readdir, readFile } from 'node:fs/promises';
import { setTimeout as wait } from 'node:timers/promises';
import type { Page } from 'playwright-core';
import type { App } from '../e2e/driver/app';
import { playwrightSession } from '../e2e/driver/playwright_session';
import { leavePage, visit } from '../e2e/driver/visit';
import type { PracticeSite } from '../practice/sites/practice_site';
import type { Bench } from './bench';
import { median } from './median';
import { withBrowser } from './with_browser';

const canvas = '[data-key=web_page] canvas';

export default [
  {
    name: 'From an address to the first picture of its page',
    unit: 'ms',
    allowed: 1000,
    run: () =>
      onSmallPhone(async (app, site) => {
        await app.key('browser_url_field').fill(site.page('/shop'));
        // Set up after the address is filled in, so that the next `keydown` is the Enter below.
        const time = app.page.evaluate(timeNextPicture, { canvas, from: 'keydown' });
        await app.key('browser_url_field').press('Enter');
        return time;
      }),
  },
  {
    name: 'From a tab to the picture of another',
    unit: 'ms',
    allowed: 200,
    run: () =>
      onSmallPhone(async (app, site) => {
        await open(app, site, '/hostile');
        await leavePage(app);
        await open(app, site, '/shop');
        await app.key('browser_tabs').tap();
        const other = app.page.getByRole('button', { name: /^You have won/ });
        await other.waitFor();
        await app.overflow(); // Waits until the sheet is at rest.
        const time = app.page.evaluate(timeNextPicture, { canvas, from: 'pointerdown' });
        await other.tap();
        return time;
      }),
  },
  {
    name: 'From a tap on a page to the picture that shows it',
    unit: 'ms',
    allowed: 80,
    run: () =>
      onSmallPhone(async (app, site) => {
        await open(app, site, '/shop');
        const times: number[] = [];
        while (times.length < 9) {
          // The first picture after a tap counts as its answer, so those of the previous tap get
          // time to pass. Nine rounds make the median the fifth time in order of size.
          await wait(300);
          const time = app.page.evaluate(timeNextPicture, { canvas, from: 'pointerdown' });
          await app.webPage.tap('taps');
          times.push(await time);
        }
        return median(times);
      }),
  },
  {
    name: 'Least time between pictures while a page scrolls',
    unit: 'ms',
    allowed: 25,
    run: () =>
      onSmallPhone(async (app, site) => {
        await open(app, site, '/shop');
        return timeBetweenPictures(app.page);
      }),
  },
  {
    name: 'Memory of eight small tabs',
    unit: 'MB',
    allowed: 600,
    run: () =>
      onSmallPhone(async (app, site) => {
        for (let tab = 1; tab <= 8; tab += 1) {
          // The number makes each path different, so `open` cannot mistake the page of an earlier
          // tab for this one.
          await open(app, site, `/shop?${tab}`);
          await leavePage(app);
        }
        return memoryOfPages(app.dataFolder);
      }),
  },
] satisfies Bench[];

const onSmallPhone: typeof withBrowser = (measure) => withBrowser(measure, { width: 360 });

async function open(app: App, site: PracticeSite, path: string): Promise<void> {
  await visit(app, site.page(path));
  const until = Date.now() + 10_000;
  // Compares path and query exactly, so `path` has to be written as the page itself will report
  // it, without a host.
  while ((await app.webPage.inside('location.pathname + location.search')) !== path) {
    if (Date.now() > until) {
      throw new Error(`${path} does not open.`);
    }
    await wait(50);
  }
  // Late pictures of the load could otherwise be taken for the answer to the input that follows.
  await wait(500);
}

/** Runs in the page: from the next event of this name. */
function timeNextPicture({ canvas, from }: { canvas: string; from: string }): Promise<number> {
  return new Promise((resolve) => {
    // No time is greater than infinity, so pictures drawn before the event are passed over.
    let start = Number.POSITIVE_INFINITY;
    addEventListener(from, ({ timeStamp }) => (start = timeStamp), { capture: true, once: true });
    const { drawImage } = CanvasRenderingContext2D.prototype;
    CanvasRenderingContext2D.prototype.drawImage = function (...values: unknown[]) {
      Reflect.apply(drawImage, this, values);
      if (this.canvas.matches(canvas) && performance.now() > start) {
        // Puts the plain method back once the picture is found. Without this, the case that
        // measures nine taps would stack up nine wrappers.
        CanvasRenderingContext2D.prototype.drawImage = drawImage;
        resolve(performance.now() - start);
      }
    };
  });
}

/** A finger draws the page up for a second. */
async function timeBetweenPictures(page: Page): Promise<number> {
  const fingers = playwrightSession(page);
  await page.evaluate(() => {
    const { drawImage } = CanvasRenderingContext2D.prototype;
    // Kept on `window` because the later `evaluate` runs as a separate function and shares no
    // variables with this one.
    Object.assign(window, { pictures: 0 });
    CanvasRenderingContext2D.prototype.drawImage = function (...values: unknown[]) {
      Reflect.apply(drawImage, this, values);
      Object.assign(window, { pictures: Number(Reflect.get(window, 'pictures')) + 1 });
    };
  });
  const touch = (type: string, ...ys: number[]) =>
    fingers.send('Input.dispatchTouchEvent', { type, touchPoints: ys.map((y) => ({ x: 180, y })) });
  const start = performance.now();
  await touch('touchStart', 600);
  for (let y = 600; performance.now() - start < 1000; y -= 4) {
    await touch('touchMove', y > 100 ? y : 100 + (y % 2));
    await wait(8);
  }
  const time = performance.now() - start;
  const pictures = await page.evaluate(() => Number(Reflect.get(window, 'pictures')));
  // The finger lifts only after the pictures are counted, so scrolling that runs on after the
  // release is left out.
  await touch('touchEnd');
  // The mean gap: 50 pictures in 1,000 ms give 20 ms.
  return time / pictures;
}

/** Of the browser that runs them, whose processes are a group: what they share counts once. */
async function memoryOfPages(dataFolder: string): Promise<number> {
  const groups = new Map<string, number>();
  let own = '';
  for (const id of await readdir('/proc')) {
    // `/proc` also lists names that are no processes, and a process can end between two reads. A
    // failed read gives an empty text, which adds a size of 0.
    const read = (file: string) => readFile(`/proc/${id}/${file}`, 'utf8').catch(() => '');
    // The command's name stands in parentheses and may contain spaces, so the fields are counted
    // from behind it: state, parent, group. From `7 (my app) S 1 42` this takes `42`.
    const group = (await read('stat')).split(') ')[1]?.split(' ')[2] ?? '';
    const size = Number(/^Pss: +(\d+)/m.exec(await read('smaps_rollup'))?.[1] ?? 0);
    // Added up for every group, because the process that tells which group is wanted may be listed
    // after others of the same group.
    groups.set(group, (groups.get(group) ?? 0) + size);
    if ((await read('cmdline')).includes(`--user-data-dir=${dataFolder}/web`)) {
      own = group;
    }
  }
  // The kernel's kB are 1,024 bytes, while the result is in millions of bytes: 500,000 kB become
  // 512 MB.
  return ((groups.get(own) ?? 0) * 1024) / 1e6;
}
