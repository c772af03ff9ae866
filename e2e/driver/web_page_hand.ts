import { setTimeout as wait } from 'node:timers/promises';
import type { Page } from 'playwright-core';
import { expect } from 'vitest';

const longestWaitMs = 5_000;
const longestTapMs = 20_000;
/** What comes sooner after a tap on the page before, or after the page itself, is taken for a tap on the one before. */
const readingMs = { afterTap: 500, afterPage: 300 };

/**
 * Touches a page of strangers as a person does, on its pictures in the app. Its elements go by their id:
 *
 *     await app.webPage.tap('connect');
 *     await app.webPage.says('account').toContain('Connected');
 */
export class WebPageHand {
  readonly #page: Page;
  readonly #evaluate: (script: string) => Promise<unknown>;
  #last = { at: 0, page: null as unknown };

  constructor(page: Page, evaluate: (script: string) => Promise<unknown>) {
    this.#page = page;
    this.#evaluate = evaluate;
  }

  /** The value of an expression in the page of strangers, or nothing while there is none, or another one loads. */
  async inside(script: string): Promise<unknown> {
    const late = wait(longestWaitMs, undefined, { ref: false });
    return Promise.race([this.#evaluate(script).catch(() => undefined), late]);
  }

  /** Waits for the text of an element, or of a field. */
  says(id: string): ReturnType<typeof expect.poll> {
    return expect.poll(() =>
      this.inside(`(({ value, textContent }) => value || textContent)(${element(id)})`),
    );
  }

  /** On the middle of the element, once the page is whole: until then it may still move, above all after the way back. */
  async tap(id: string): Promise<void> {
    const until = Date.now() + longestTapMs;
    while (!(await this.inside(`document.readyState === 'complete' && ${element(id)} !== null`))) {
      if (Date.now() > until) {
        throw new Error(`No page shows "${id}".`);
      }
      await wait(50);
    }
    const page = await this.inside('performance.timeOrigin');
    const surface = this.#page.locator('[data-key=web_page]:visible');
    // Without a picture nobody knows what they tap, and the page hears nothing of it.
    await surface.locator('canvas').waitFor({ timeout: longestTapMs });
    const pause = this.#last.at + readingMs.afterTap - Date.now();
    // Whoever hasn't tapped for a while can have been elsewhere, and the page has only just come back.
    if (page !== this.#last.page || pause < 0) {
      await wait(Math.max(readingMs.afterPage, pause));
    }
    await surface.tap({ position: await this.placeOf(id) });
    this.#last = { at: Date.now(), page };
  }

  /** The middle of an element, which then is in sight, on the surface of its page. */
  async placeOf(id: string): Promise<{ readonly x: number; readonly y: number }> {
    return (await this.inside(`(async () => {
      const element = ${element(id)};
      element.scrollIntoView({ block: 'center' });
      await new Promise((drawn) => requestAnimationFrame(() => requestAnimationFrame(drawn)));
      const { x, y, width, height } = element.getBoundingClientRect();
      const { offsetLeft, offsetTop, scale } = visualViewport;
      return { x: (x + width / 2 - offsetLeft) * scale, y: (y + height / 2 - offsetTop) * scale };
    })()`)) as { x: number; y: number };
  }
}

const element = (id: string) => `document.getElementById(${JSON.stringify(id)})`;
