import { join } from 'node:path';
import { type Browser, type BrowserPreferences, profilePlace, startBrowser } from '../../browser/browser';
import type { DevToolsSession, DevToolsValues } from '../../browser/devtools_pipe';
import { browserIdentity } from './browser_identity';
import { CameraGrants } from './camera_grants';
import { type DrawingProcess, DrawingWatch } from './drawing_watch';
import type { PagePictures } from './page_pictures';
import { PageWorkers } from './page_workers';
import { giveSessionCookies, readSessionCookies } from './session_cookies';
import { SiteStorage } from './site_storage';

export interface WebBrowserOptions {
  /** They are tried in this order. */
  readonly programs: readonly string[];
  readonly flags: readonly string[];
  readonly folder: string;
  /** Pixels of a picture for each pixel of a page's own. */
  readonly scale: number;
  /** The host's own port: no page gets there, whatever name it has for this computer. */
  readonly ownPort: number | null;
  /** By program: what a browser without a window calls itself makes many sites refuse it. New ones are added. */
  readonly userAgents: Map<string, string>;
  /** From the browser before. */
  readonly sessionCookies: readonly DevToolsValues[];
}

export interface PageTarget {
  readonly id: string;
  readonly session: DevToolsSession;
}

export interface PageWindow extends PageTarget {
  /** Null when that can't reach it. */
  readonly openerFrame: string | null;
}

/**
 * Whatever the browser would ask in a dialog of its own is refused: nobody sees that one, and until it is answered the page
 * takes no touch. Passkeys are refused in each page.
 */
const withoutDialogs: BrowserPreferences = {
  ofProfile: {
    // Addresses that another app takes.
    policy: {
      url_blocklist: ['*'],
      url_allowlist: ['http://*', 'https://*', 'about:*', 'blob:*', 'data:*'],
    },
    hardware: { screen_capture_enabled: false },
    // Nobody looks into it, and a page can add to it without an end.
    history: { saving_disabled: true },
  },
  // Names and passwords that a server asks for in the browser's own way.
  ofBrowser: { auth: { schemes: 'none' } },
};

const disabledFeatures = [
  // Tells pages that a program drives them, and then they refuse to log people in.
  'AutomationControlled',
  // Buttons of the browser's own that open the camera without asking the app.
  'CameraAndMicrophoneElements',
  'UserMediaElement',
  'UserMediaElementLegacy',
  // Ways to log in for which the browser asks in dialogs of its own.
  'WebAuth',
  'FedCm',
  'WebIdentityDigitalCredentials',
  // Files, devices and screens that people would choose in dialogs of its own. Without these a site takes another way, or
  // says that there is none, instead of waiting for ever.
  'FileSystemAccessLocal',
  'EyeDropperAPI',
  'WebUSB',
  'WebHID',
  'Serial',
  'WebBluetooth',
  'Presentation',
  'DocumentPictureInPictureAPI',
  'WebOTP',
  'WebShare',
  // For these the browser first loads some gigabytes, or never answers.
  'AIPromptAPI',
  'AISummarizationAPI',
  'TranslationAPI',
  'LanguageDetectionAPI',
  // As on a phone. Such a thread belongs to several pages, so it would go on while nobody sees the one that began it.
  'SharedWorker',
];

/** The browser without a window in which pages of strangers run. It shares nothing with the one that shows the app. */
export class WebBrowser {
  readonly cameras: CameraGrants;
  /** They serve all pages of a site, and rest when nobody sees any page. */
  readonly serviceWorkers = new PageWorkers();
  /** Whose page people have touched last, and when, on the clock of `performance`. */
  lastTouch = { origin: '', at: Number.NEGATIVE_INFINITY };
  /** The page to which that leads, if it was there already. */
  wantedPage = '';
  readonly #drawing: DrawingWatch;
  readonly #seen = new Set<PagePictures>();
  /** What each page, frame and worker is to say of it. */
  readonly identity: DevToolsValues;
  /** For copies of the files that people give to pages, where this browser may read them. */
  readonly givenFolder: string;
  readonly #browser: Browser;
  readonly #storage: SiteStorage;
  /** Of pages that nobody has taken yet. */
  readonly #sessions = new Map<string, DevToolsSession>();
  #awaitedPages = 0;
  readonly #openers = new Map<string, (window: PageWindow) => void>();

  private constructor(browser: Browser, userAgent: string, profile: string, storage: SiteStorage) {
    this.#storage = storage;
    this.givenFolder = givenFolderIn(profile);
    this.#browser = browser;
    this.identity = browserIdentity(userAgent);
    const { devTools } = browser;
    this.cameras = new CameraGrants((origin, setting) =>
      devTools.call('Browser.setPermission', { origin, permission: { name: 'camera' }, setting }),
    );
    this.#drawing = new DrawingWatch({
      find: async () => {
        const { processInfo } = await devTools.call('SystemInfo.getProcessInfo');
        const processes = processInfo as readonly (DrawingProcess & { readonly type: string })[];
        return processes.find(({ type }) => type === 'GPU') ?? { id: 0, cpuTime: 0 };
      },
      restart: () => devTools.call('Browser.crashGpuProcess'),
    });
    devTools.on('Target.attachedToTarget', ({ sessionId, targetInfo }) => {
      const { targetId: id, openerId, openerFrameId, canAccessOpener } = targetInfo;
      const session = devTools.session(sessionId);
      const tell = this.#openers.get(openerId);
      if (tell) {
        tell({ id, session, openerFrame: canAccessOpener ? openerFrameId : null });
      } else if (openerId) {
        void this.closePage(id); // Its opener is closed.
      } else {
        this.#sessions.set(id, session);
        this.#closeStrays();
      }
    });
  }

  /** Null when no program starts. */
  static async start(options: WebBrowserOptions): Promise<WebBrowser | null> {
    for (const program of options.programs) {
      const profile = profilePlace(program, options.folder);
      const storage = new SiteStorage(profile);
      await storage.clearIfTooLarge();
      const browser = await start(program, options);
      if (browser) {
        // Nothing that a page offers is written to the disk.
        await browser.devTools.call('Browser.setDownloadBehavior', { behavior: 'deny' });
        await giveSessionCookies(browser.devTools, options.sessionCookies);
        const { userAgent } = await browser.devTools.call('Browser.getVersion');
        storage.watch(() => void browser.kill());
        const started = new WebBrowser(browser, String(userAgent), profile, storage);
        await browser.devTools.call('Target.setAutoAttach', {
          autoAttach: true,
          waitForDebuggerOnStart: true,
          flatten: true,
          filter: [{ type: 'page' }],
        });
        return started;
      }
    }
    return null;
  }

  /** Its pages hear of that first. */
  get hasEnded(): boolean {
    return this.#browser.devTools.hasEnded;
  }

  /** By then the disk has room again. */
  get ended(): Promise<unknown> {
    return this.#browser.ended.then(() => this.#storage.clearIfTooLarge());
  }

  /** A blank one, which is paused as the windows are that it wants to open. */
  async newPage(onWindow: (window: PageWindow) => void): Promise<PageTarget> {
    this.#awaitedPages += 1;
    try {
      const { targetId } = await this.#browser.devTools.call('Target.createTarget', { url: 'about:blank' });
      const id = targetId as string;
      const session = this.#sessions.get(id);
      this.#sessions.delete(id);
      if (!session) {
        throw new Error('The page ended at once.');
      }
      const page = { id, session };
      this.follow(page, onWindow);
      return page;
    } finally {
      this.#awaitedPages -= 1;
      this.#closeStrays();
    }
  }

  /** A click on a link with Ctrl opens a window without an opener, and a page can click so by itself, without end. */
  #closeStrays(): void {
    if (this.#awaitedPages === 0) {
      for (const id of this.#sessions.keys()) {
        void this.closePage(id);
      }
      this.#sessions.clear();
    }
  }

  /** Tells of the windows that a page opens, each of them paused. */
  follow({ id, session }: PageTarget, onWindow: (window: PageWindow) => void): void {
    this.#openers.set(id, onWindow);
    session.once('end', () => this.#openers.delete(id));
  }

  /** Of something that belongs to a page, such as a frame. */
  session(id: string, page: DevToolsSession): DevToolsSession {
    return this.#browser.devTools.session(id, page);
  }

  /** Whether people see these. */
  noteSeen(pictures: PagePictures, areSeen: boolean): void {
    if (areSeen) {
      this.#seen.add(pictures);
      this.#drawing.follow(pictures);
    } else {
      this.#seen.delete(pictures);
    }
    this.serviceWorkers.rest(this.#seen.size === 0);
  }

  /** The browser itself forgets them when it ends. */
  sessionCookies(): Promise<readonly DevToolsValues[]> {
    return readSessionCookies(this.#browser.devTools);
  }

  async closePage(id: string): Promise<void> {
    // A page that was closed meanwhile, or with its browser, needs nothing.
    await this.#browser.devTools.call('Target.closeTarget', { targetId: id }).catch(() => {});
  }

  /** In order, so that people are still logged in the next time. */
  close(): Promise<void> {
    return this.#browser.close();
  }

  kill(): Promise<void> {
    return this.#browser.kill();
  }
}

export function givenFolderIn(profile: string): string {
  return join(profile, 'given');
}

/** Bytes that a site may keep a part of. */
const mostKept = 2_000_000_000;

const resolverFlag = '--host-resolver-rules=';

/** The browser takes only one such flag, and in it the first rule that fits. */
function resolverRules({ flags, ownPort }: WebBrowserOptions): readonly string[] {
  const chosen = flags.filter((flag) => flag.startsWith(resolverFlag));
  const rules = [
    ...(ownPort ? [`MAP *:${ownPort} ~NOTFOUND`] : []),
    ...chosen.map((flag) => flag.slice(resolverFlag.length)),
  ];
  return rules.length > 0 ? [resolverFlag + rules.join(', ')] : [];
}

async function start(program: string, options: WebBrowserOptions): Promise<Browser | null> {
  const known = options.userAgents.get(program);
  const flags = [
    ...options.flags.filter((flag) => !flag.startsWith(resolverFlag)),
    '--headless',
    '--no-startup-window',
    // Each site in a process of its own, also where the browser would save the memory.
    '--site-per-process',
    // One page can end the process that draws, and after six times the browser would give up, with all others.
    '--disable-gpu-process-crash-limit',
    // As on a phone.
    '--hide-scrollbars',
    `--force-device-scale-factor=${options.scale}`,
    ...(known ? [`--user-agent=${known}`] : []),
    `--disable-blink-features=${disabledFeatures}`,
    ...resolverRules(options),
    // It would let a site fill nearly the whole disk, where the wallet writes, too. Of many sites `SiteStorage` takes care.
    `--enable-features=StorageQuotaSettings:PoolSizeBytes/${mostKept}`,
    // A document ends when the next one comes: its requests must not wake up again.
    // Nor does a finger that turns over pictures mean the page before, nor is anything paid in a window that nobody sees.
    '--disable-features=BackForwardCache,Translate,OverscrollHistoryNavigation,WebPayments',
  ];
  const browser = startBrowser(program, options.folder, flags, withoutDialogs, 'inherit');
  try {
    const { userAgent } = await browser.devTools.call('Browser.getVersion');
    if (known || !String(userAgent).includes('Headless')) {
      return browser;
    }
    options.userAgents.set(program, String(userAgent).replace('Headless', ''));
  } catch {
    return null; // It ended at once.
  }
  await browser.kill();
  return start(program, options);
}
