import type { CDPSession, Page } from 'playwright-core';
import { playwrightSession } from './playwright_session';

/**
 * The window around a page. Playwright tells every page that it is always in front. With that out of the way a
 * minimised window is what it is for a person: the page loses the focus, is hidden, and draws no more frames.
 */
export class PageWindow {
  readonly #page: Page;
  #session: CDPSession | null = null;

  constructor(page: Page) {
    this.#page = page;
  }

  async minimise(): Promise<void> {
    await this.#keepInFront(false);
    await this.#setState('minimized');
    await this.#page.waitForFunction(() => document.hidden, null, { polling: 20 });
  }

  async restore(): Promise<void> {
    await this.#setState('normal');
    await this.#page.waitForFunction(() => !document.hidden, null, { polling: 20 });
    await this.#keepInFront(true);
  }

  async #setState(windowState: 'minimized' | 'normal'): Promise<void> {
    this.#session ??= await this.#page.context().newCDPSession(this.#page);
    const { windowId } = await this.#session.send('Browser.getWindowForTarget');
    await this.#session.send('Browser.setWindowBounds', { windowId, bounds: { windowState } });
  }

  async #keepInFront(enabled: boolean): Promise<void> {
    await playwrightSession(this.#page).send('Emulation.setFocusEmulationEnabled', { enabled });
  }
}
