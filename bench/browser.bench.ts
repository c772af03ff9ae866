import type { App } from '../e2e/driver/app';
import { leavePage, visit } from '../e2e/driver/visit';
import type { Bench } from './bench';
import { timeLastTapTo } from './time_last_tap_to';
import { withBrowser } from './with_browser';

const picture = '[data-key="web_page"] canvas[width]:not([width="0"])';

export default [
  {
    name: 'Tap on a bookmark to the first picture of its page',
    unit: 'ms',
    allowed: 1_000,
    run: () =>
      withBrowser(async (app, site) => {
        await bookmark(app, site.page('/shop'));
        const card = app.page.getByRole('button', { name: /^Site/ });
        // The tab bar lies over the lower edge.
        await card.evaluate((card) => {
          card.scrollIntoView({ block: 'center' });
        });
        const time = app.page.evaluate(timeLastTapTo, picture);
        await card.tap();
        return time;
      }),
  },
  {
    name: 'From one tab to another',
    unit: 'ms',
    allowed: 200,
    run: () =>
      withBrowser(async (app, site) => {
        for (const host of ['127.0.0.1', 'localhost']) {
          await visit(app, site.page('/shop', host));
          await app.page.locator(picture).waitFor();
          await leavePage(app);
        }
        await app.key('browser_resume_tabs').tap();
        await app.key('browser_tabs').tap();
        const other = `main:has([data-key="browser_address"][aria-label^="127.0.0.1"]) ${picture}`;
        const time = app.page.evaluate(timeLastTapTo, other);
        await app.page.locator('[data-key^="browser_tab_row_"]').first().tap();
        return time;
      }),
  },
] satisfies Bench[];

async function bookmark(app: App, url: string): Promise<void> {
  await app.key('browser_add_bookmark').tap();
  await app.key('browser_bookmark_name').fill('Site');
  await app.key('browser_bookmark_url').fill(url);
  await app.key('browser_bookmark_save').tap();
}
