import type { Page } from 'playwright-core';
import { timeBusy } from './time_busy';

const frames = 300;

/** Milliseconds of script, style and layout for each frame in which the page's list moves. */
export async function costOfScrolling(page: Page): Promise<number> {
  const scroll = async (frames: number) => {
    const scroller = [...document.querySelectorAll('main *')].find(
      ({ scrollHeight, clientHeight }) => clientHeight > 0 && scrollHeight > 10 * clientHeight,
    );
    if (!scroller) {
      throw new Error('Nothing scrolls');
    }
    for (let frame = 0; frame < frames; frame += 1) {
      scroller.scrollBy(0, 60);
      await new Promise(requestAnimationFrame);
    }
  };
  return (await timeBusy(page, () => page.evaluate(scroll, frames))) / frames;
}
