import { randomUUID } from 'node:crypto';
import { readdir, rename, rm } from 'node:fs/promises';
import { basename, dirname, join } from 'node:path';
import { findBrowsers, profilePlace } from '../../browser/browser';
import type { DevToolsValues } from '../../browser/devtools_pipe';
import type { HostEnvironment } from '../host_service';
import { givenFolderIn } from './web_browser';
import { type TellOfView, WebPagesChild } from './web_pages_child';

/** The value of the control command "web_views.browser". It holds for browsers that start from then on. */
export interface WebViewsBrowser {
  /** Null: the one that it would take anyway. */
  readonly program: string | null;
  readonly flags: readonly string[];
}

/** Ends the names of folders that are only there until they are deleted. */
const forgotten = '.forgotten';

/** The one place for a browser over the folder of all that pages keep. It starts with the first page. */
export class WebBrowserSeat {
  readonly folder: string;
  readonly #environment: HostEnvironment;
  #chosen: WebViewsBrowser | null = null;
  #browser: Promise<WebPagesChild | null> | null = null;
  /** The same one until the next starts: it may still be closing. */
  #latest: Promise<WebPagesChild | null> | null = null;
  /** The next one waits for the one before, which holds the same folder. */
  #vacated: Promise<unknown> = Promise.resolve();
  /** As on a phone they last as long as the app, which may have many browsers by then. Never on the disk. */
  #sessionCookies: readonly DevToolsValues[] = [];

  constructor(environment: HostEnvironment) {
    this.#environment = environment;
    this.folder = join(environment.dataFolder, 'web');
    environment.controls.on('web_views.browser', (value) => {
      this.#chosen = value as WebViewsBrowser;
    });
    // What it writes would get into what the other host has.
    void environment.hold.lost.then(() => this.vacate('kill'));
    // An earlier host may have ended before all was deleted.
    void this.#deleteForgotten();
    this.#vacated = this.#deleteGiven();
  }

  /** Null when there is no browser that starts. Only who starts it hears of its views. */
  take(scale: number, tell: TellOfView): Promise<WebPagesChild | null> {
    if (this.#browser) {
      return this.#browser;
    }
    const starting = this.#start(scale, tell);
    this.#browser = starting;
    this.#latest = starting;
    const leave = () => {
      if (this.#browser === starting) {
        void this.vacate('kill');
      }
    };
    starting.then((browser) => browser?.ended).then(leave, leave);
    return starting;
  }

  async vacate(how: 'close' | 'kill'): Promise<void> {
    const browser = this.#browser;
    this.#browser = null;
    const before = this.#vacated;
    this.#vacated = (async () => {
      await before;
      const ending = await browser?.catch(() => null);
      if (ending) {
        await ending.end(how);
        this.#sessionCookies = ending.sessionCookies;
      }
      await this.#deleteGiven();
    })();
    await this.#vacated;
  }

  async clear(): Promise<void> {
    // Whatever it still writes is to be forgotten.
    this.#latest?.then((browser) => browser?.end('kill')).catch(() => {});
    this.#vacated = this.#forget(this.vacate('kill'));
    await this.#vacated;
  }

  /** Deleting can take seconds, so it goes on beside. */
  async #forget(vacated: Promise<void>): Promise<void> {
    await vacated;
    this.#sessionCookies = [];
    for (const place of this.#places()) {
      await rename(place, `${place}-${randomUUID()}${forgotten}`).catch((error: NodeJS.ErrnoException) => {
        // Some systems move nothing that a process just held. Slower, but nobody may find it there.
        return error.code === 'ENOENT' ? undefined : rm(place, { recursive: true, maxRetries: 10 });
      });
    }
    void this.#deleteForgotten();
  }

  async #start(scale: number, tell: TellOfView): Promise<WebPagesChild | null> {
    await this.#vacated;
    await this.#environment.hold.confirm();
    const options = {
      programs: this.#programs(),
      flags: this.#chosen?.flags ?? this.#environment.webFlags,
      folder: this.folder,
      scale,
      ownPort: this.#environment.port(),
      sessionCookies: this.#sessionCookies,
    };
    const browser = await WebPagesChild.start(options, tell, this.#environment.log);
    if (!browser) {
      this.#environment.log.warn('Web views: no browser of the Chromium family starts without a window.');
    }
    return browser;
  }

  /** Files that people gave to pages end with the browser. */
  async #deleteGiven(): Promise<void> {
    const { hold, log } = this.#environment;
    try {
      await hold.confirm();
      for (const place of this.#places()) {
        await rm(givenFolderIn(place), { recursive: true, force: true, maxRetries: 5 });
      }
    } catch (error) {
      log.warn(`Web views: files that were given to pages were not deleted: ${error}`);
    }
  }

  #programs(): readonly string[] {
    const program = this.#chosen?.program ?? this.#environment.browser;
    return program && program !== 'none' ? [program] : findBrowsers();
  }

  /** Some browsers may write only below a folder of their own. */
  #places(): ReadonlySet<string> {
    return new Set([this.folder, ...this.#programs().map((program) => profilePlace(program, this.folder))]);
  }

  async #deleteForgotten(): Promise<void> {
    for (const place of this.#places()) {
      const parent = dirname(place);
      const names = await readdir(parent).catch(() => []);
      for (const name of names) {
        if (name.startsWith(`${basename(place)}-`) && name.endsWith(forgotten)) {
          // What stays goes at the next start.
          await rm(join(parent, name), { recursive: true, force: true, maxRetries: 5 }).catch(() => {});
        }
      }
    }
  }
}
