/*
 * Measures how long a page of the design gallery is busy with one frame while its phone views
 * scroll. A run serves and opens the gallery, then scrolls for 120 frames in the page itself, so
 * that no call from outside falls into a frame. The figure is the median of those frames, so a few
 * slow ones don't decide it.
 */
import { launchBrowser } from '../e2e/driver/browser';
import { servePage } from '../e2e/driver/serve_page';
import type { Bench } from './bench';
import { median } from './median';

export default [
  {
    name: 'Script, style and layout for a frame while the gallery scrolls',
    unit: 'ms',
    allowed: 8,
    async run() {
      const [server, browser] = await Promise.all([servePage('src/design_system/gallery'), launchBrowser()]);
      try {
        const page = await browser.newPage({ viewport: { width: 1200, height: 900 } });
        await page.goto(`${server.origin}/?page=buttons&height=640`);
        await page.evaluate(() => document.fonts.ready);
        const times = await page.evaluate(async () => {
          const phones = [...document.querySelectorAll('[data-screen]')];
          const { port1, port2 } = new MessageChannel();
          const times: number[] = [];
          for (let frame = 0; frame < 120; frame += 1) {
            const start = await new Promise<number>(requestAnimationFrame);
            const begin = Math.max(start, performance.now());
            for (const phone of phones) {
              // Frame 0 sets 0 and frame 119 sets 476 pixels, so the target moves with each frame.
              phone.scrollTop = frame * 4;
            }
            // Comes after the frame's own work.
            await new Promise((resolve) => {
              // A message is a task of its own, so it arrives after style and layout. A promise
              // that is already resolved would go on before them.
              port1.onmessage = resolve;
              port2.postMessage(null);
            });
            times.push(performance.now() - begin);
          }
          return times;
        });
        return median(times);
      } finally {
        await browser.close();
        await server.close();
      }
    },
  },
] satisfies Bench[];
