import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Browser, Locator, Page, WebSocket } from 'playwright-core';
import type { ConnectivityKind } from '#/platform/connectivity/connectivity';
import type { HostServices } from '#/platform/host_services';
import type { EngineSettings } from '../../host/engines/engine';
import type { EngineConfiguration } from '../../host/services/engines_service';
import type { WebViewsBrowser } from '../../host/services/web_views/web_browser_seat';
import { findOverflow } from './find_overflow';
import { HostProcess } from './host_process';
import { makeTimersMovable } from './move_timers';
import { openBridge } from './open_bridge';
import { PageWindow } from './page_window';
import { hasShippedBrowser, shippedBrowserProgram } from './shipped_browser';
import { makeMotionsUnsteady } from './unsteady_motions';
import { VirtualSensor } from './virtual_sensor';
import { WebPageHand } from './web_page_hand';

/** Widths of phones in use, each with its usual height. */
const phones = { 360: 780, 390: 844, 412: 915 } as const;

const longestWaitMs = 20_000;
/** An engine that makes or opens a wallet needs more on a busy machine. */
const longestOpeningMs = 60_000;

/** Of each cloud folder. */
export const cloudPassword = 'correct horse';

export interface PhoneOptions {
  readonly width?: keyof typeof phones;
  /** The phone has a fingerprint sensor from the start. */
  readonly sensor?: boolean;
  /** Its owner wants little motion: for walks over screens that other walks see moving. */
  readonly reducesMotion?: boolean;
  /** What it is connected to from the start; "wifi" when left out. */
  readonly network?: ConnectivityKind;
  /** What ".env" says, by key: nodes and services of the test in place of the real ones. */
  readonly settings?: Readonly<Record<string, string>>;
  /** The host's main module, for a test that needs another build of it. */
  readonly program?: string;
  /**
   * Folder of the owner's cloud: phones with the same one share an account. `host.command('cloud_store.disturb', …)` says
   * what goes wrong there, as a list of `CloudFault`.
   */
  readonly cloud?: string;
  /** What the phone's owner takes for that folder's password. */
  readonly password?: string;
  /** For the browser that shows pages of strangers: it may have to find some of them first. */
  readonly browserFlags?: readonly string[];
}

/**
 * The whole app, driven as a person would: a host over one data folder, and its page on a phone.
 *
 *     const app = await startApp({ width: 360 });
 *     await app.key('pin_key_5').tap();
 *     await expect.poll(() => app.key('balance').innerText()).toBe('1.5 ZANO');
 *
 * Taps wait until they can reach their view, `expect.poll` waits for a state, both for ten seconds at most.
 * `page` is there for what this class doesn't offer.
 */
export class App {
  /** What the page wrote to its console and the host printed, in order. */
  readonly log: string[] = [];
  /** Touches of the fingerprint sensor, where the phone has one. */
  readonly sensor: VirtualSensor;
  /** The page of strangers that the app shows. */
  readonly webPage: WebPageHand;

  readonly #errors: string[] = [];
  readonly #expectedErrors: RegExp[] = [];
  readonly #window: PageWindow;
  #host: HostProcess | null = null;
  #bridge: WebSocket | null = null;
  #wallShift = 0;
  #network: ConnectivityKind;
  readonly #env: string;
  readonly #program: string | undefined;
  readonly #hostSettings: NodeJS.ProcessEnv;
  readonly #browserFlags: readonly string[];

  private constructor(
    readonly page: Page,
    readonly dataFolder: string,
    {
      network = 'wifi',
      settings = {},
      program,
      cloud,
      password = cloudPassword,
      browserFlags = [],
    }: PhoneOptions,
  ) {
    this.#network = network;
    this.#program = program;
    this.#browserFlags = browserFlags;
    this.#hostSettings = cloud ? { RIVEVIR_CLOUD: cloud, RIVEVIR_CLOUD_PASSWORD: password } : {};
    this.#env = Object.entries(settings)
      .map(([key, value]) => `${key}=${value}\n`)
      .join('');
    this.sensor = new VirtualSensor(page);
    this.webPage = new WebPageHand(page, (script) => this.host.command('web_views.evaluate', script));
    this.#window = new PageWindow(page);
    page.on('websocket', (bridge) => {
      this.#bridge = bridge;
    });
    page.on('console', (message) => {
      // A remark of the browser on covered pages, which would crowd out the rest.
      if (message.text().startsWith('Rendering was performed in a subtree hidden')) {
        return;
      }
      this.log.push(`page: ${message.type()}: ${message.text()}`);
      if (message.type() === 'error') {
        this.#noteError(message.text());
      }
    });
    page.on('pageerror', (error) => {
      this.log.push(`page: uncaught: ${error.stack}`);
      this.#noteError(`${error}`);
    });
    page.on('crash', () => this.#errors.push('The page crashed.'));
  }

  /** A new phone with the app on it; `start` opens the app. */
  static async install(browser: Browser, phone: PhoneOptions = {}): Promise<App> {
    const width = phone.width ?? 390;
    const context = await browser.newContext({
      viewport: { width, height: phones[width] },
      hasTouch: true,
      // The last one is for `openBridge`, whose page comes from the test and not from the host.
      permissions: ['clipboard-read', 'clipboard-write', 'local-network-access'],
      reducedMotion: phone.reducesMotion ? 'reduce' : 'no-preference',
    });
    context.setDefaultTimeout(longestWaitMs);
    await context.addInitScript(makeTimersMovable);
    await context.addInitScript(makeMotionsUnsteady);
    const dataFolder = await mkdtemp(join(tmpdir(), 'wallet-app-'));
    const app = new App(await context.newPage(), dataFolder, phone);
    if (phone.sensor) {
      await app.sensor.add();
    }
    return app;
  }

  get host(): HostProcess {
    if (!this.#host) {
      throw new Error('The host does not run.');
    }
    return this.#host;
  }

  /** Starts the host over the same data and opens its page. */
  async start(): Promise<void> {
    // The host listens where it did before, and an address that differs behind "#" alone would load nothing. What the
    // old page misses is no fault of the new host.
    await this.page.goto('about:blank');
    this.#host = await HostProcess.start(this.dataFolder, this.log, this.#program, this.#hostSettings);
    // The phone is what it was, whatever became of the app.
    await this.#host.command('clock.set_wall', this.#wallShift);
    await this.#host.command('app_settings.set_env', this.#env);
    await this.#host.command('connectivity.set', [this.#network]);
    await this.#host.command('web_views.browser', {
      program: hasShippedBrowser ? await shippedBrowserProgram() : null,
      flags: this.#browserFlags,
    } satisfies WebViewsBrowser);
    await this.page.goto(this.#host.address);
    await this.#firstScreen();
  }

  /** The page begins anew, as after a person's "reload". */
  async reload(): Promise<void> {
    await this.page.reload();
    await this.#firstScreen();
  }

  /** Ends the host in order and fails when anything of it stays. The page stays open, as it does for a person. */
  async stop(): Promise<void> {
    const host = this.#host;
    this.#host = null;
    await host?.stop();
  }

  /** Ends the host as a crash does; `start` continues over what it had written. */
  async kill(): Promise<void> {
    const host = this.#host;
    this.#host = null;
    await host?.kill();
  }

  /** The phone is lost: the app starts on one that knows nothing. */
  async startAnew(): Promise<void> {
    await this.stop();
    await rm(this.dataFolder, { recursive: true });
    await this.start();
  }

  /** Closes the page too, and nothing of the phone stays. */
  async end(): Promise<void> {
    await this.page.context().close();
    await this.stop();
    await rm(this.dataFolder, { recursive: true, force: true });
  }

  /** The view that carries this `data-key`. */
  key(key: string): Locator {
    return this.page.getByTestId(key);
  }

  /** Waits until the view that carries this `data-key` says so. */
  async shows(key: string, text: string | RegExp, timeout = longestWaitMs): Promise<void> {
    await this.key(key).filter({ hasText: text }).waitFor({ timeout });
  }

  /** Waits for the open wallet's name on the home, which comes when its sync and four seconds of "Synced" are over. */
  async showsName(name: string | RegExp): Promise<void> {
    await this.shows('home_sync_chip', name, longestOpeningMs);
  }

  /** Sheets that announce a payment are closed as soon as they are in the way. */
  async putAwayPayments(): Promise<void> {
    // A sheet that is on its way out can't be tapped any more.
    const done = this.page.locator('[data-key="incoming_payment_done"]:not([inert] *)');
    const putAway = async () => {
      // What has come to lie above it meanwhile goes first.
      await done.tap({ timeout: 2_000 }).catch(() => {});
      await this.overflow(); // Waits until it is out of sight.
    };
    // The next one may stand in its place at once.
    await this.page.addLocatorHandler(done, putAway, { noWaitAfter: true });
  }

  text(text: string | RegExp): Locator {
    return this.page.getByText(text);
  }

  /** Types it on the keypad, as soon as that begins anew. */
  async enterPin(pin: string): Promise<void> {
    await this.page.locator('[data-dot="next"]:first-child').waitFor();
    for (const digit of pin) {
      await this.key(`pin_key_${digit}`).tap();
    }
  }

  /** Chooses the PIN that the app's first wallet asks for, and leaves the rest as it is. */
  async choosePin(pin: string): Promise<void> {
    await this.enterPin(pin);
    await this.enterPin(pin);
    await this.key('biometric_opt_in_skip').tap({ timeout: longestOpeningMs });
  }

  /** The address of the open wallet, once that is one of this network. It goes to the receive screen and back. */
  async addressOf(network: string): Promise<string> {
    const header = this.key('home_header_menu').getByAltText(network, { exact: true });
    await header.waitFor({ timeout: longestOpeningMs });
    await this.key('home_receive').tap();
    // The page of an earlier call may still be on its way out.
    const address = await this.key('receive_address_full').last().innerText({ timeout: longestOpeningMs });
    await this.back();
    return address;
  }

  /** The phone's own way back. */
  async back(): Promise<void> {
    await this.page.keyboard.press('Escape');
  }

  /** What reaches over the phone's edge, once all that moves has come to rest. */
  async overflow(): Promise<string[]> {
    await this.page.waitForFunction(() =>
      document.getAnimations().every(({ playState, effect }) => {
        const isEndless = effect?.getComputedTiming().endTime === Number.POSITIVE_INFINITY;
        return playState !== 'running' || isEndless;
      }),
    );
    return findOverflow(this.page);
  }

  /** The person turns to another app: focus lost, page hidden, no more frames. */
  async background(): Promise<void> {
    await this.#window.minimise();
  }

  async resume(): Promise<void> {
    await this.#window.restore();
  }

  /**
   * Moves the phone's clocks on, and the timers of the page with them: what the app does every 15 seconds it does now.
   * In the background they stand still, as they do on a phone that sleeps.
   */
  async advanceClock(milliseconds: number): Promise<void> {
    await this.#moveClock('clock.advance', milliseconds);
    await this.page.evaluate((time) => document.hidden || window.moveTimers?.(time), milliseconds);
  }

  /** Sets the wall clock forward or back by hand; time that passed stays what it was. */
  async shiftWallClock(milliseconds: number): Promise<void> {
    await this.#moveClock('clock.set_wall', milliseconds);
  }

  /** With "none", what is connected breaks and nothing connects, servers of the test included. */
  async setNetwork(kind: ConnectivityKind): Promise<void> {
    this.#network = kind;
    await this.#host?.command('connectivity.set', [kind]);
  }

  /** Makes an engine slow, busy or wrong until the host ends: its own module says how. */
  async configureEngine(engine: 'zano' | 'monero' | 'zcash', settings: EngineSettings): Promise<void> {
    await this.host.command('engines.configure', { engine, settings } satisfies EngineConfiguration);
  }

  /**
   * The host's services, for what no screen shows. Only one page can use them, so the app makes room and comes
   * back with `reload`. Meanwhile `window.device` in the page is what the app is given at its start.
   */
  openBridge(): Promise<HostServices> {
    return openBridge(this.page, this.host.address);
  }

  /** An error in the console that belongs to the test; any other one fails it. */
  expectError(text: RegExp): void {
    this.#expectedErrors.push(text);
  }

  get unexpectedErrors(): string[] {
    return this.#errors.filter((error) => !this.#expectedErrors.some((expected) => expected.test(error)));
  }

  #noteError(text: string): void {
    // A page whose host ended loses its running calls, and the browser reports each try to reach it again.
    const missesHost =
      /ERR_CONNECTION_|ERR_EMPTY_RESPONSE|ERR_SOCKET_|^WebSocket |connection to the host is lost|dynamically imported|preload CSS/.test(
        text,
      );
    if (this.#host || !missesHost) {
      this.#errors.push(text);
    }
  }

  async #firstScreen(): Promise<void> {
    await this.page.locator('#app > *').first().waitFor();
  }

  async #moveClock(command: string, milliseconds: number): Promise<void> {
    this.#wallShift += milliseconds;
    if (this.#host) {
      await Promise.all([
        this.#bridge?.waitForEvent('framereceived', ({ payload }) => payload.includes('clock.changed')),
        this.#host.command(command, milliseconds),
      ]);
    }
  }
}
