import { test } from 'vitest';
import { OpenGallery } from './driver/open_gallery';
test('shots', async () => {
  const gallery = await OpenGallery.start();
  const { page } = gallery;
  const phones = (process.env.PHONES ?? '360:1,320:1.3').split(',').map((p) => p.split(':'));
  for (const [width, textScale] of phones) {
    await gallery.show({ page: process.env.PAGE ?? 'dapp_sheets', width: width ?? '', textScale: textScale ?? '' });
    await page.waitForTimeout(900);
    const shots: string[] = [];
    for (const section of await page.locator('[data-screen]').first().locator('section:has(> h2)').all()) {
      shots.push((await section.screenshot({ animations: 'disabled' })).toString('base64'));
    }
    const sheet = await gallery.browser.newPage({ viewport: { width: 1560, height: 800 } });
    await sheet.setContent(`<!doctype html><body style="margin:8px;background:#555;display:flex;flex-wrap:wrap;gap:8px;align-items:flex-start">${shots.map((s) => `<img style="width:300px" src="data:image/png;base64,${s}">`).join('')}`);
    await sheet.waitForTimeout(300);
    await sheet.screenshot({ path: `/tmp/dapps_quince/${width}_${textScale}.png`, fullPage: true });
    await sheet.close();
  }
  await gallery.close();
}, 120000);
