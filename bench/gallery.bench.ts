import { launchBrowser } from '../e2e/driver/browser';
import { buildPage } from '../e2e/driver/build_page';
import type { Bench } from './bench';

export default [
  {
    name: 'Script, style and layout for a frame while the gallery scrolls',
    unit: 'ms',
    allowed: 8,
    async run() {
      const [open, browser] = await Promise.all([buildPage('src/design_system/gallery'), launchBrowser()]);
      try {
        const page = await open(browser, { viewport: { width: 1200, height: 900 } });
        await page.goto('http://localhost/?page=buttons&height=640');
        await page.evaluate(() => document.fonts.ready);
        return await page.evaluate(async () => {
          const phones = [...document.querySelectorAll('[data-screen]')];
          const { port1, port2 } = new MessageChannel();
          const times: number[] = [];
          for (let frame = 0; frame < 120; frame += 1) {
            const start = await new Promise<number>(requestAnimationFrame);
            const begin = Math.max(start, performance.now());
            for (const phone of phones) {
              phone.scrollTop = frame * 4;
            }
            // Comes after the frame's own work.
            await new Promise((resolve) => {
              port1.onmessage = resolve;
              port2.postMessage(null);
            });
            times.push(performance.now() - begin);
          }
          return times.sort((a, b) => a - b)[60] ?? Number.NaN;
        });
      } finally {
        await browser.close();
      }
    },
  },
] satisfies Bench[];
