import { readdir, readFile } from 'node:fs/promises';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import type { App } from './driver/app';
import { backToHome } from './driver/back_to_home';
import { duressPin, lock, setUpDuress } from './driver/duress';
import { readyPin } from './driver/ready_folder';
import { serveSite } from './driver/serve_site';
import { startApp } from './driver/start_app';
import { visit } from './driver/visit';

const site = serveSite();

async function visitSite(app: App): Promise<void> {
  await app.key('floating_tab_2').tap();
  await visit(app, site.page('/inner'));
}

/** The files below the folder in which the site is named. */
async function tracesIn(folder: string): Promise<readonly string[]> {
  const entries = await readdir(folder, { recursive: true, withFileTypes: true });
  const files = entries
    .filter((entry) => entry.isFile())
    .map(({ name, parentPath }) => join(parentPath, name));
  const texts = await Promise.all(files.map((file) => readFile(file, 'latin1').catch(() => '')));
  return files.filter((_, index) =>
    texts[index]?.includes(new URL(site.url).host.replace('127.0.0.1', 'localhost')),
  );
}

test('under duress the browser shows no trace of what was visited before, nor does the disk', async () => {
  const app = await startApp({ wallets: ['zano'], width: 360 });
  await app.enterPin(readyPin);
  await setUpDuress(app);
  await backToHome(app);
  await visitSite(app);
  await expect.poll(() => app.webPage.inside('document.cookie')).toBe('visits=1');
  await app.webPage.inside(`void (document.cookie = 'login=1')`);
  await expect.poll(() => tracesIn(app.dataFolder), { timeout: 20_000 }).not.toEqual([]);
  await lock(app);

  await app.enterPin(duressPin);
  await app.key('floating_tab_2').tap();
  await app.key('browser_url_field').waitFor();
  expect(await app.key('browser_resume_tabs').count()).toBe(0);
  await expect.poll(() => tracesIn(app.dataFolder), { timeout: 10_000 }).toEqual([]);
  await visitSite(app);
  await expect.poll(() => app.webPage.inside('document.cookie')).toBe('visits=1');
});
