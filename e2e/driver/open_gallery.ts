import type { Browser, Page } from 'playwright-core';
import type { HostServer } from '../../host/page/host_server';
import { launchBrowser } from './browser';
import { servePage } from './serve_page';

/** The gallery of the interface kit in a browser of its own. */
export class OpenGallery {
  /** What went wrong inside the page since it was last shown anew. */
  readonly errors: string[] = [];

  private constructor(
    readonly server: HostServer,
    readonly browser: Browser,
    readonly page: Page,
  ) {
    page.on('pageerror', (error) => this.errors.push(`${error}`));
    page.on('console', (message) => message.type() === 'error' && this.errors.push(message.text()));
  }

  static async start(): Promise<OpenGallery> {
    const [server, browser] = await Promise.all([servePage('src/design_system/gallery'), launchBrowser()]);
    const page = await browser.newPage({ viewport: { width: 1200, height: 900 }, hasTouch: true });
    return new OpenGallery(server, browser, page);
  }

  /** The settings are those of the gallery's own controls. */
  async show(settings: Record<string, string>): Promise<void> {
    this.errors.length = 0;
    await this.page.goto(`${this.server.origin}/?${new URLSearchParams(settings)}`);
    await this.page.evaluate(() => document.fonts.ready);
  }

  async close(): Promise<void> {
    await this.browser.close();
    await this.server.close();
  }
}
