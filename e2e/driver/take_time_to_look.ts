import { setTimeout as wait } from 'node:timers/promises';
import type { Page } from 'playwright-core';

declare global {
  interface Window {
    /** The page or sheet of the app that the test tapped last. */
    tappedRoute?: Element | null;
  }
}

/** A browser takes two taps at one place for a double tap when the second one comes sooner. */
const doubleTapMs = 400;

/**
 * Taps on a page or sheet that has just come wait as long as a person looks at it first. The app rightly drops the second
 * half of a double tap that has opened something, and a test can be so quick that its next tap looks like one.
 */
export function takeTimeToLook(page: Page): void {
  const frame = page.mainFrame();
  // All locators of the page tap through this.
  const tap = frame.tap.bind(frame);
  let lastTap = Number.NEGATIVE_INFINITY;
  frame.tap = async (selector, options) => {
    const isNew = await page.locator(selector).evaluate(
      () => {
        const before = window.tappedRoute;
        window.tappedRoute = document.querySelector('[data-route]:not([inert])');
        return window.tappedRoute !== before;
      },
      null,
      { timeout: options?.timeout },
    );
    if (isNew) {
      await wait(Math.max(0, lastTap + doubleTapMs - performance.now()));
    }
    await tap(selector, options);
    lastTap = performance.now();
  };
}
