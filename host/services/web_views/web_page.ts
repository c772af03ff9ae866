import { setTimeout as wait } from 'node:timers/promises';
import type { WebListEntry } from '#/platform/web_views/web_views';
import type {
  WebAnswer,
  WebField,
  WebFile,
  WebInput,
  WebViewEvent,
  WebViewSize,
  WebWindowFacts,
} from '#/platform/web_views/web_views_host';
import type { DevToolsSession, DevToolsValues } from '../../browser/devtools_pipe';
import type { GivenFiles } from './given_files';
import { NavigationGuard } from './navigation_guard';
import { PageCaptures } from './page_captures';
import { type PageFrame, PageFrames } from './page_frames';
import { inputCommand } from './page_input';
import { PagePictures, type Picture } from './page_pictures';
import { PageQuestions } from './page_questions';
import { ownWorldName, ownWorldScript, pageWorldScript } from './page_scripts';
import { originOf, PageState } from './page_state';
import { PageWorkers } from './page_workers';
import { WaysBack } from './ways_back';
import type { PageTarget, PageWindow, WebBrowser } from './web_browser';
import type { PageMessage, WebDocument } from './web_document';

/** A page that answers nothing for so long, when people want to leave it, is interrupted. */
const hangLimitMs = 500;
/** So often a page that is left is looked at. Whoever waits longer for the next one tries again. */
const mostLooks = 20;
const longestText = 10_000;
/** Each frame of another site can take a process of its own. Pages show fewer, and more leave the computer no memory. */
const mostForeignFrames = 200;
/** Pages in frames. One after the other they keep the browser busy until no other page opens any more. */
const mostInnerPages = { count: 500, withinMs: 10_000 };
/** So soon after a touch a page follows the link that was touched. */
const linkMs = 1_000;
/** In the modifiers of a key. */
const shiftKey = 8;

interface FrameValues {
  readonly id: string;
  readonly parentId?: string;
  readonly url: string;
  readonly urlFragment?: string;
  readonly unreachableUrl?: string;
}

interface HistoryValues {
  readonly currentIndex: number;
  readonly entries: readonly { readonly id: number; readonly url: string; readonly transitionType: string }[];
}

export interface WebPageParts {
  readonly browser: WebBrowser;
  /** Run in the page's own documents, not in those of frames in it. */
  readonly scripts: readonly string[];
  readonly files: GivenFiles;
  readonly tell: (event: WebViewEvent) => void;
  readonly hasCamera: boolean;
  /** Takes the windows that the page opens. */
  readonly onWindow: (window: PageTarget, facts: WebWindowFacts) => void;
}

/** One view: a page with its frames, which may run in several processes, each with a session of its own. */
export class WebPage {
  readonly #parts: WebPageParts;
  #target: PageTarget;
  readonly #questions = new PageQuestions();
  readonly #state: PageState;
  readonly #pictures: PagePictures;
  readonly #frames: PageFrames;
  readonly #captures: PageCaptures;
  readonly #guard: NavigationGuard;
  readonly #workers = new PageWorkers();
  #foreignFrames = 0;
  readonly #innerPages = { since: 0, count: 0 };
  readonly #waysBack = new WaysBack();
  /** The answers to forms, by their places in the history. */
  readonly #formAnswers = new Set<number>();
  /** Those to which more belongs than stands in their address. */
  readonly #sentForms = new Set<number>();
  /** Of the page that is there, in the history. */
  #place = 0;
  /** From which place to which people wanted to go last, until they touch the page. */
  #lastWay = '';
  /** Whose the first page of a window is. */
  #openerSite: string | null = null;
  #isLeaving = false;
  #departures = 0;
  #arrivals = 0;
  /** Nothing has come yet that could hold anybody back. */
  #isEmpty = true;
  #freeing: Promise<boolean> | null = null;
  /** Of the page that hung last, whose place a blank one has taken. */
  #lostHistory: HistoryValues | null = null;
  /** What became of the last address to which the page was to go. */
  #loadFailure = { url: '', text: '' };
  /** How the window comes about that is to be seen next. */
  #nextWindow = { url: '', isWanted: false };
  /** Of what there is to go back and forward to. */
  #changes = 0;
  #isLooking = false;
  /** Something of the page covers all of it: a film, or a dialog. The way back leads out of that first. */
  #isFullScreen = false;
  /** Somebody has just clicked as people do to open a link in a new window. */
  #isWindowClick = false;
  #dialog: number | null = null;
  /** Where somebody touched a field last. */
  #fieldDocument: WebDocument | null = null;
  /** Where people write now. */
  #writtenFrame: PageFrame | null = null;
  /** Until the frame has taken what people paste. */
  #pasting: { readonly frame: PageFrame; readonly taken: Promise<void> } | null = null;

  private constructor(parts: WebPageParts, target: PageTarget) {
    const { tell } = parts;
    this.#parts = parts;
    this.#target = target;
    this.#state = new PageState((state) => tell({ kind: 'state', state }));
    this.#pictures = new PagePictures(
      (method, params) => this.#order(method, params),
      (bytes, width) => tell({ kind: 'picture', bytes, width }),
    );
    this.#frames = new PageFrames(
      (frame, document, message) => this.#receive(frame, document, message),
      (frame) => {
        parts.browser.cameras.takeBack(frame);
        this.#noteWriting(frame, false);
        if (frame === this.#pasting?.frame) {
          this.#pasting = null;
        }
        tell({ kind: 'documentEnded', document: frame.number });
      },
    );
    this.#captures = new PageCaptures({
      grants: parts.browser.cameras,
      frames: this.#frames,
      mainFrame: () => this.#target.id,
      ask: (event, take) => tell({ ...event, question: this.#questions.ask(take) }),
    });
    this.#guard = new NavigationGuard(
      (navigation, take) => {
        if (navigation.isRepeated && !this.#isLeaving) {
          take(false); // The page does it by itself.
          return;
        }
        const question = this.#questions.ask((answer) => {
          // Whoever stays may be asked again.
          this.#isLeaving &&= answer === true || !navigation.isRepeated;
          take(answer === true);
        });
        tell({ kind: 'navigation', question, ...navigation });
      },
      (url) => {
        if (originOf(url) !== originOf(this.#state.now.url)) {
          this.#pictures.awaitPage();
        }
      },
    );
  }

  static async open(url: string, parts: WebPageParts): Promise<WebPage> {
    const target = await parts.browser.newPage((window) => void page.#offerWindow(window));
    const page = new WebPage(parts, target);
    await page.#begin();
    page.load(url).catch(() => {}); // It was closed at once.
    return page;
  }

  /** In a window that another page has opened. It is there at once: its first address waits for the app's answer. */
  static inWindow(window: PageTarget, { url, site }: WebWindowFacts, parts: WebPageParts): WebPage {
    const page = new WebPage(parts, window);
    if (/^https?:/.test(url)) {
      page.#state.change({ progress: 0.1 }); // It was under way before anybody could hear of it.
    }
    page.#openerSite = site;
    page.#guard.noteForm();
    parts.browser.follow(window, (window) => void page.#offerWindow(window));
    const tellClosed = () => {
      // One that hung may have got another page, which stays. And all can come back that end with their browser.
      if (page.#target === window && !parts.browser.hasEnded) {
        parts.tell({ kind: 'closed' });
      }
    };
    window.session.once('end', tellClosed);
    page.#beginInWindow(site !== null).catch(tellClosed); // It can have ended before anybody listened.
    return page;
  }

  get isShown(): boolean {
    return this.#pictures.areSeen;
  }

  async load(address: string): Promise<void> {
    const { href: url, protocol } = new URL(address);
    if (/^https?:$/.test(protocol) && (await this.#leave()) !== 'overtaken') {
      const departure = this.#departures;
      void this.#seeOff();
      const { errorText, loaderId } = await this.#target.session.call('Page.navigate', { url });
      this.#loadFailure = { url, text: String(errorText ?? '') };
      this.#state.nameFailure(this.#loadFailure);
      // What led to no page, such as a download, leaves the old one, which may ask people again.
      this.#isLeaving &&= departure !== this.#departures;
      if (!loaderId && !this.#isLeaving) {
        this.#stay(); // It was another part of the same page.
      }
    }
  }

  async go(where: 'back' | 'forward' | 'again' | 'nowhere'): Promise<void> {
    if (where === 'nowhere') {
      this.#order('Page.stopLoading');
      this.#stay();
      return;
    }
    if (where === 'back' && this.#isFullScreen) {
      this.#noteFullScreen(false);
      const main = this.#frames.find(this.#target.id);
      await main?.document.then((document) => document.tell('leaveFullScreen'));
      return;
    }
    const outcome = await this.#leave();
    if (outcome === 'replaced') {
      const wanted =
        where !== 'again' && this.#lostHistory ? this.#entryIn(this.#lostHistory, where) : undefined;
      await this.load(wanted?.url ?? this.#state.now.url);
    }
    if (outcome !== 'left') {
      return;
    }
    void this.#seeOff();
    if (where === 'again') {
      const { url } = this.#loadFailure;
      if (/^(about:.*)?$/.test(this.#state.now.url) && url !== '') {
        // Nothing has come yet, and what there is to reload is the empty page that each one begins with.
        await this.load(url);
      } else {
        this.#reload();
      }
      return;
    }
    const entry = this.#entryIn(await this.#history(), where);
    if (entry) {
      this.#waysBack.take(entry);
      const way = `${this.#place} ${entry.id}`;
      if (way === this.#lastWay) {
        // They are still here: a page can hold up the way to what it has added to the history itself.
        const main = this.#frames.find(this.#target.id);
        await main?.document.then((document) => document.tell('letGo')).catch(() => {});
      }
      this.#lastWay = way;
      this.#order('Page.navigateToHistoryEntry', { entryId: entry.id });
    }
  }

  /** In the document with that number, or in the one that is shown. */
  async evaluate(document: number | null, script: string): Promise<unknown> {
    const frame = this.#frames.find(document ?? this.#target.id);
    if (!frame) {
      throw new Error('The page has gone.');
    }
    return (await frame.document).evaluate(script);
  }

  show(size: WebViewSize | null): void {
    this.#pictures.show(size);
    this.#workers.rest(size === null);
    this.#parts.browser.noteSeen(this.#pictures, size !== null);
  }

  drawn(): void {
    this.#pictures.drawn();
  }

  input(input: WebInput): void {
    // The browser's own page about a false certificate has a way on in spite of it.
    if (this.#state.now.failure) {
      return;
    }
    // The browser would keep it for the page that comes.
    if (isPress(input) && !this.#pictures.showThisPage) {
      return;
    }
    if (this.#pasting) {
      // On a busy page it would overtake that: Enter or a tap would send an empty form.
      const arrival = this.#arrivals;
      void this.#pasting.taken.then(() => arrival === this.#arrivals && this.input(input));
      return;
    }
    if (input.kind === 'mouse' && input.phase !== 'move') {
      this.#isWindowClick = input.phase === 'release' && input.modifiers > 1;
    }
    if (!('phase' in input && input.phase === 'move') && input.kind !== 'wheel') {
      this.#waysBack.noteTouch();
      this.#lastWay = '';
      // Letters follow no link: a page that goes on by itself would come between them.
      if (!('text' in input) || input.text === '\r') {
        this.#parts.browser.lastTouch = { origin: originOf(this.#state.now.url), at: performance.now() };
      }
    }
    if (input.kind === 'value') {
      this.#fieldDocument?.tell('fill', input.value);
    } else if (input.kind === 'paste' && this.#writtenFrame) {
      this.#paste(this.#writtenFrame, input.text);
    } else {
      this.#order(...inputCommand(input, this.#pictures.scale));
      if (input.kind === 'key' && input.isDown && input.key === 'Tab') {
        const isBack = (input.modifiers & shiftKey) !== 0;
        const main = this.#frames.find(this.#target.id);
        main?.document.then((document) => document.tell('beginAnew', isBack)).catch(() => {});
      }
    }
  }

  #paste(frame: PageFrame, text: string): void {
    const taken = frame.document
      .then((document) => document.tell('paste', text))
      .catch(() => {})
      .then(() => {
        if (this.#pasting?.taken === taken) {
          this.#pasting = null;
        }
      });
    this.#pasting = { frame, taken };
  }

  answer(question: number, answer: WebAnswer): void {
    this.#questions.answer(question, answer);
  }

  async close(): Promise<void> {
    const { browser, files } = this.#parts;
    this.#isLeaving = true;
    this.#order('Page.handleJavaScriptDialog', { accept: false });
    this.#pictures.end();
    browser.noteSeen(this.#pictures, false);
    this.#state.end();
    await browser.closePage(this.#target.id);
    await files.remove();
  }

  /** A command whose outcome shows by itself, or not at all when the page has gone. */
  #order(method: string, params?: DevToolsValues): void {
    this.#target.session.call(method, params).catch(() => {});
  }

  async #begin(): Promise<void> {
    const { id, session } = this.#target;
    session.on('Page.screencastFrame', ({ sessionId, ...picture }) => {
      this.#order('Page.screencastFrameAck', { sessionId });
      this.#pictures.take(picture as Picture, this.#state.now.failure === null);
    });
    session.once('end', () => {
      if (session === this.#target.session) {
        this.#pictures.end();
        // Some pages close themselves.
        this.#state.fail('crashed', this.#state.now.url);
      }
    });
    const noteProgress = (frameId: string, progress: number) => {
      if (frameId === id) {
        void this.#refresh({ progress });
      }
    };
    session.on('Page.frameStartedLoading', ({ frameId }) => noteProgress(frameId, 0.1));
    session.on('Page.domContentEventFired', () => {
      // A page that writes itself anew loads nothing, and nothing would say that it has stopped.
      if (this.#state.now.progress < 1) {
        noteProgress(id, 0.7);
      }
    });
    session.on('Page.frameStoppedLoading', ({ frameId }) => noteProgress(frameId, 1));
    session.on('Page.navigatedWithinDocument', ({ frameId, url, navigationType }) => {
      if (frameId === id) {
        if (navigationType !== 'historyApi') {
          this.#waysBack.arrive();
        }
        void this.#refresh({ url });
      }
    });
    session.on('Page.javascriptDialogOpening', (dialog) => this.#showDialog(dialog));
    session.on('Page.javascriptDialogClosed', () => this.#withdrawDialog());
    session.on('Inspector.targetCrashed', () => this.#state.fail('crashed', this.#state.now.url));
    await this.#prepare(session, pageWorldScript(this.#parts.scripts, this.#parts.hasCamera));
  }

  async #beginInWindow(canBeFilled: boolean): Promise<void> {
    const { id, session } = this.#target;
    await this.#begin();
    // Its opener may fill the empty page that a window begins with, and lead it nowhere.
    if (canBeFilled && !this.#frames.find(id)) {
      this.#follow(session, { id, url: 'about:blank' });
    }
  }

  /** Each session has the frames of one process. */
  async #prepare(session: DevToolsSession, pageWorld: string): Promise<void> {
    const isMainFrame = (frameId: string) => frameId === this.#target.id;
    session.on('Page.frameNavigated', ({ frame }) => this.#follow(session, frame));
    session.on('Page.frameDetached', ({ frameId }) => this.#frames.forget(frameId, session));
    // The way back leads through the pages of inner frames, too. When they begin, the browser doesn't count them yet.
    session.on('Page.frameStoppedLoading', () => void this.#refresh({}));
    session.once('end', () => this.#frames.forgetAll(session));
    this.#endWithFlood(session);
    session.on('Page.frameStartedNavigating', ({ url, navigationType, frameId }) => {
      this.#guard.begin(url, navigationType, isMainFrame(frameId));
      if (!isMainFrame(frameId) && !/sameDocument$/i.test(navigationType)) {
        this.#countInnerPage();
      }
      if (isMainFrame(frameId) && /^https?:/.test(url)) {
        this.#loadFailure = { url, text: '' };
      }
      if (frameId === this.#parts.browser.wantedPage && isMainFrame(frameId)) {
        this.#parts.browser.wantedPage = '';
        this.#comeToFront();
      }
      const isInnerReturn = /^history/.test(navigationType) && !isMainFrame(frameId);
      if (isInnerReturn) {
        this.#waysBack.arrive();
      }
      if (isInnerReturn || navigationType === 'historySameDocument') {
        this.#stay(); // Many web apps are a single document, and some lead on in frames of it.
      }
    });
    session.on('Page.windowOpen', ({ url, userGesture }) => {
      this.#nextWindow = { url, isWanted: userGesture };
      if (userGesture) {
        this.#guard.offerElsewhere(url, true);
      }
    });
    session.on('Page.frameRequestedNavigation', ({ url, disposition, frameId, reason }) => {
      if (reason === 'formSubmissionPost' && disposition === 'currentTab' && isMainFrame(frameId)) {
        this.#guard.noteForm();
      }
      if (disposition === 'currentTab') {
        this.#noteWanted(session, frameId, reason);
      }
      if (this.#isWindowClick && /^new(Tab|Window)$/.test(disposition)) {
        this.#isWindowClick = false;
        this.#parts.tell({ kind: 'newWindow', url });
      }
    });
    session.on('Page.downloadWillBegin', () => this.#parts.tell({ kind: 'file' }));
    session.on('Page.fileChooserOpened', (chooser) => void this.#chooseFiles(session, chooser));
    session.on('Fetch.requestPaused', (request) =>
      this.#guard.decide(session, request, isMainFrame(request.frameId)),
    );
    // One after the other, but without waiting: a page that was paused answers some of them only when it runs.
    await Promise.all([
      session.call('Page.enable'),
      session.call('Emulation.setUserAgentOverride', this.#parts.browser.identity),
      session.call('Page.setInterceptFileChooserDialog', { enabled: true }),
      session.call('Page.addScriptToEvaluateOnNewDocument', {
        source: ownWorldScript,
        worldName: ownWorldName,
      }),
      session.call('Page.addScriptToEvaluateOnNewDocument', { source: pageWorld }),
      session.call('Fetch.enable', { patterns: [{ resourceType: 'Document' }] }),
      this.#attend(session),
      session.call('WebAuthn.enable', {}).catch(() => {}),
      session.call('Emulation.setTouchEmulationEnabled', { enabled: true, maxTouchPoints: 5 }),
      session.call('Runtime.runIfWaitingForDebugger'),
    ]);
  }

  /** What runs beside a document or a thread has a session of its own: frames of other sites, and threads. */
  async #attend(session: DevToolsSession): Promise<void> {
    const { browser, hasCamera } = this.#parts;
    session.on('Target.attachedToTarget', ({ sessionId, targetInfo }) => {
      const attached = browser.session(sessionId, session);
      if (targetInfo.type === 'iframe') {
        this.#foreignFrames += 1;
        attached.once('end', () => {
          this.#foreignFrames -= 1;
        });
        if (this.#foreignFrames > mostForeignFrames) {
          void browser.closePage(this.#target.id);
          return;
        }
        this.#prepare(attached, pageWorldScript([], hasCamera)).catch(() => {}); // The frame has gone again.
        return;
      }
      if (targetInfo.type === 'worker') {
        this.#workers.add(attached);
        this.#attend(attached).catch(() => {}); // It has ended already.
      } else if (targetInfo.type === 'service_worker') {
        browser.serviceWorkers.add(attached);
      }
      this.#endWithFlood(attached);
      attached.call('Emulation.setUserAgentOverride', browser.identity).catch(() => {});
      attached.call('Runtime.runIfWaitingForDebugger').catch(() => {});
    });
    const options = { autoAttach: true, waitForDebuggerOnStart: true, flatten: true };
    await session.call('Target.setAutoAttach', options);
  }

  /** A link can lead to a window that is open already, and that nobody sees. */
  #noteWanted(session: DevToolsSession, frameId: string, reason: string): void {
    const { browser } = this.#parts;
    const { origin, at } = browser.lastTouch;
    // Pages of the same site tell of it in each other's name. Another's can only have pressed its link itself.
    const isLink = this.isShown
      ? session === this.#target.session && !this.#frames.find(frameId)
      : /^(anchorClick|formSubmission|other)/.test(reason) && originOf(this.#state.now.url) === origin;
    if (isLink && performance.now() - at < linkMs) {
      browser.wantedPage = frameId;
    }
  }

  #comeToFront(): void {
    if (!this.isShown) {
      this.#parts.tell({ kind: 'front' });
    }
  }

  #countInnerPage(): void {
    const now = performance.now();
    if (now - this.#innerPages.since > mostInnerPages.withinMs) {
      Object.assign(this.#innerPages, { since: now, count: 0 });
    }
    this.#innerPages.count += 1;
    if (this.#innerPages.count === mostInnerPages.count) {
      void this.#parts.browser.closePage(this.#target.id);
    }
  }

  /** A page that says more than anybody can read would keep all others waiting. Then it says that it has stopped. */
  #endWithFlood(session: DevToolsSession): void {
    session.on('flood', () => void this.#parts.browser.closePage(this.#target.id));
  }

  #follow(session: DevToolsSession, frame: FrameValues): void {
    const { id, parentId, unreachableUrl, url, urlFragment = '' } = frame;
    if (!parentId && id !== this.#target.id) {
      return; // Another page has taken its place.
    }
    this.#frames.forget(id);
    if (!parentId) {
      // Inner frames go with the document around them.
      this.#frames.forgetAll();
      this.#stay();
      this.#waysBack.arrive();
      this.#isFullScreen = false;
      this.#parts.tell({ kind: 'arrived' });
      this.#isEmpty = false;
      if (unreachableUrl) {
        void this.#explain(session, unreachableUrl);
      } else if (url.startsWith('blob:null/')) {
        // A sandboxed frame has made it up, and nobody could say whose page it is.
        this.#state.fail('unreachable', this.#state.now.url);
        return;
      } else {
        const isNameless = url.startsWith('about:');
        const { failure, url: before } = this.#state.now;
        // A page that has failed before has the same address, but nothing of it is on the screen.
        if (failure || originOf(url) !== originOf(before) || isNameless) {
          this.#parts.tell({ kind: 'blank' });
          this.#pictures.beginPage();
        }
        const site = isNameless ? this.#openerSite : null;
        this.#openerSite = null;
        const isKnown = !isNameless || Boolean(site);
        this.#pictures.awaitPage(isKnown ? 0 : Number.POSITIVE_INFINITY);
        if (isKnown) {
          void this.#refresh({ url: url + urlFragment, site, title: '', failure: null });
        }
      }
    }
    if (!unreachableUrl) {
      void this.#frames.follow(session, id);
      if (!parentId) {
        void this.#leaveReloads(this.#frames.find(id));
      }
    }
    if (!parentId && url.startsWith('about:')) {
      void this.#tellSite(url, this.#frames.find(id));
    }
  }

  /** Of a page without an address. Nobody sees it before it is known whose it is, or when it is no site's. */
  async #tellSite(url: string, frame: PageFrame | undefined): Promise<void> {
    const document = await frame?.document.catch(() => null);
    if (document && frame === this.#frames.find(this.#target.id)) {
      if (document.origin) {
        this.#pictures.beginPage();
      }
      void this.#refresh({ url, site: document.origin, title: '', failure: null });
    }
  }

  #receive(frame: PageFrame, document: WebDocument, [kind, ...values]: PageMessage): void {
    const { tell } = this.#parts;
    const { origin, isMainFrame } = document;
    const facts = { number: frame.number, origin, isMainFrame };
    switch (kind) {
      case 'call': {
        const [id, name, json] = values as [number, string, string];
        const question = this.#questions.ask((answer) =>
          document.tell('answer', id, typeof answer === 'string', typeof answer === 'string' ? answer : ''),
        );
        tell({ kind, question, document: facts, name, values: json });
        break;
      }
      case 'list': {
        const question = this.#questions.ask(
          (index) => typeof index === 'number' && document.tell('choose', index),
        );
        tell({ kind, question, document: facts, entries: values[0] as WebListEntry[] });
        break;
      }
      case 'field':
        this.#fieldDocument = document;
        tell({ kind, field: values[0] as WebField });
        break;
      case 'focus':
        this.#noteWriting(frame, values[0] === true);
        break;
      case 'fullScreen':
        this.#noteFullScreen(values[0] === true);
        break;
      case 'menu':
        tell({ kind, text: String(values[0]), canPaste: values[1] === true });
        break;
      case 'capture':
        void this.#captures.offer(frame, document, values);
        break;
      case 'elsewhere':
        this.#guard.offerElsewhere(String(values[0]), isMainFrame);
        break;
      case 'reload':
        this.#reload();
        break;
      case 'title':
        this.#state.change({ title: String(values[0]) });
        break;
      case 'copy':
        tell({ kind: 'copied', text: String(values[0]) });
        break;
      case 'front':
        this.#comeToFront();
        break;
    }
  }

  /** Past the site's service worker, if need be: what that sends again asks nobody. */
  #reload(): void {
    this.#order('Page.reload', { ignoreCache: this.#mayBeForm });
  }

  get #mayBeForm(): boolean {
    return this.#guard.mayBeForm || this.#formAnswers.has(this.#place);
  }

  async #leaveReloads(main: PageFrame | undefined): Promise<void> {
    const isSent = this.#guard.mayBeForm && !this.#guard.isReturn;
    await this.#history().catch(() => {}); // The page has gone.
    if (isSent) {
      this.#sentForms.add(this.#place);
    }
    if (this.#mayBeForm) {
      await main?.document.then((document) => document.tell('leaveReloads')).catch(() => {});
    }
  }

  #endMenu(): void {
    this.#parts.tell({ kind: 'menu', text: '', canPaste: false });
  }

  #noteFullScreen(isFullScreen: boolean): void {
    this.#isFullScreen = isFullScreen;
    void this.#refresh({});
  }

  /** The frame that people leave can say so after the one where they go on. */
  #noteWriting(frame: PageFrame, isText: boolean): void {
    if (isText || frame === this.#writtenFrame) {
      if (frame !== this.#writtenFrame) {
        this.#endMenu(); // An advertisement that takes the focus would get what people were about to paste elsewhere.
      }
      this.#writtenFrame = isText ? frame : null;
      this.#parts.tell({ kind: 'focus', isText });
    }
  }

  async #offerWindow(window: PageWindow): Promise<void> {
    const { url, isWanted } = this.#nextWindow;
    this.#nextWindow = { url: '', isWanted: false };
    const { onWindow, browser, tell } = this.#parts;
    if (/^(https?:|about:|blob:|$)/i.test(url)) {
      const { openerFrame } = window;
      const opener = await this.#frames.find(openerFrame ?? '')?.document.catch(() => null);
      onWindow(window, { url, isWanted, site: openerFrame && (opener?.origin ?? '') });
      return;
    }
    if (isWanted && /^data:/i.test(url)) {
      tell({ kind: 'file' }); // No browser shows it by itself.
    }
    // Closed while it is paused it would hang its opener.
    await window.session.call('Runtime.runIfWaitingForDebugger').catch(() => {});
    await browser.closePage(window.id);
  }

  async #chooseFiles(session: DevToolsSession, { backendNodeId, mode }: DevToolsValues): Promise<void> {
    try {
      const { node } = await session.call('DOM.describeNode', { backendNodeId });
      const { attributes = [] } = node as { attributes?: readonly string[] };
      const accept = attributes[attributes.indexOf('accept') + 1]?.slice(0, longestText) ?? '';
      const question = this.#questions.ask(async (files) => {
        if (Array.isArray(files) && files.length > 0) {
          const paths = await this.#parts.files.add(files as readonly WebFile[]);
          await session.call('DOM.setFileInputFiles', { files: paths, backendNodeId }).catch(() => {});
        }
      });
      this.#parts.tell({
        kind: 'files',
        question,
        accept: attributes.includes('accept') ? accept : '',
        isMultiple: mode === 'selectMultiple',
      });
    } catch {
      // The field has gone.
    }
  }

  #showDialog({ url, type, message, defaultPrompt }: DevToolsValues): void {
    const close = (answer: WebAnswer) =>
      this.#order('Page.handleJavaScriptDialog', {
        accept: typeof answer === 'string' || answer === true,
        promptText: typeof answer === 'string' ? answer : '',
      });
    // Nobody is held back who wants to leave.
    if (type === 'beforeunload' || this.#isLeaving) {
      close(type === 'beforeunload' || null);
      return;
    }
    const { site, url: shown } = this.#state.now;
    const asker = site ?? originOf(shown);
    // People are told which page asks. An advertisement in it would ask in its name, and a page that has none as the app does.
    if (asker === 'null' || (url !== shown && originOf(String(url)) !== asker)) {
      close(null);
      return;
    }
    this.#dialog = this.#questions.ask(close);
    this.#parts.tell({
      kind: 'dialog',
      question: this.#dialog,
      type: type as 'alert' | 'confirm' | 'prompt',
      message: String(message).slice(0, longestText),
      defaultText: String(defaultPrompt ?? '').slice(0, longestText),
    });
  }

  #withdrawDialog(): void {
    if (this.#dialog !== null && this.#questions.withdraw(this.#dialog)) {
      this.#parts.tell({ kind: 'withdrawn', question: this.#dialog });
    }
  }

  /**
   * From here until the next document comes, the one that is shown can hold nobody back: neither by dialogs nor by a
   * script that never ends. "replaced": not even that helped, and a blank page has taken its place. "overtaken": people
   * want to go elsewhere by now.
   */
  async #leave(): Promise<'left' | 'replaced' | 'overtaken'> {
    this.#departures += 1;
    this.#waysBack.noteTouch();
    const departure = this.#departures;
    this.#freeing ??= this.#free().finally(() => {
      this.#freeing = null;
    });
    const isFree = await this.#freeing;
    return departure !== this.#departures ? 'overtaken' : isFree ? 'left' : 'replaced';
  }

  /** The document that is there now is the one that people want, and may ask them and work as long as it likes. */
  #stay(): void {
    this.#isLeaving = false;
    this.#arrivals += 1;
  }

  async #free(): Promise<boolean> {
    const isOnItsWay = this.#isLeaving || this.#state.now.progress < 1;
    this.#isLeaving = true;
    this.#order('Page.handleJavaScriptDialog', { accept: false });
    if (isOnItsWay) {
      this.#order('Page.stopLoading'); // Else it would seem to hang.
    }
    if ((await this.#answers()) || (await this.#interrupt())) {
      return true;
    }
    const { browser } = this.#parts;
    const { id, session } = this.#target;
    this.#lostHistory = await this.#history().catch(() => null); // The browser knows it, whatever the page does.
    this.#target = await browser.newPage((window) => void this.#offerWindow(window));
    // It takes a while to end, and what it still draws would stand under the name of the next one.
    session.removeAllListeners('Page.screencastFrame');
    void browser.closePage(id);
    this.#isEmpty = true;
    await this.#begin();
    this.#pictures.beginAnew();
    return false;
  }

  /**
   * Some pages begin to hang only when they hear that people leave. The next document can be late to answer, too, on a busy
   * computer: without its scripts it would have neither a title nor a wallet, so it is never interrupted.
   */
  async #seeOff(): Promise<void> {
    const [departure, arrival] = [this.#departures, this.#arrivals];
    const isThere = () => !this.#isEmpty && departure === this.#departures && arrival === this.#arrivals;
    for (let look = 0; look < mostLooks && isThere(); look += 1) {
      await wait(hangLimitMs, null, { ref: false });
      if (isThere() && !(await this.#answers()) && isThere()) {
        await this.#interrupt();
      }
    }
  }

  #answers(): Promise<boolean> {
    const answer = this.#target.session.call('Runtime.evaluate', { expression: '0' }).then(
      () => true,
      () => true, // It has gone.
    );
    return Promise.race([answer, wait(hangLimitMs, false, { ref: false })]);
  }

  /** Ends the script that runs now. */
  #interrupt(): Promise<boolean> {
    this.#order('Runtime.terminateExecution');
    return this.#answers();
  }

  /** The browser's own page about the failure names it; that page itself is never shown. */
  async #explain(session: DevToolsSession, url: string): Promise<void> {
    const { hasReturnedToForm, isReturn } = this.#guard;
    this.#state.fail(hasReturnedToForm ? 'expired' : 'unreachable', url);
    this.#state.nameFailure(this.#loadFailure);
    void this.#refresh({});
    try {
      const { executionContextId: contextId } = await session.call('Page.createIsolatedWorld', {
        frameId: this.#target.id,
      });
      const { result } = await session.call('Runtime.evaluate', {
        contextId,
        expression: 'document.body.innerText',
      });
      this.#state.nameFailure({ url, text: (result as { value: string }).value });
      await this.#history();
      const { failure } = this.#state.now;
      const isNameless = failure?.url === url && /^(ERR_FAILED)?$/.test(failure.code);
      // The site's own service worker has sent that form, and the browser has it send nothing again. A search can be asked
      // for anew: its words stand in the address.
      const isSearch = url.includes('?') && !this.#sentForms.has(this.#place);
      if (isReturn && isNameless && this.#formAnswers.has(this.#place) && !isSearch) {
        this.#state.fail('expired', url);
      }
    } catch {
      // The next page is there already.
    }
  }

  #entryIn({ currentIndex, entries }: HistoryValues, where: 'back' | 'forward') {
    return where === 'back' ? this.#waysBack.find(entries, currentIndex) : entries[currentIndex + 1];
  }

  async #history(): Promise<HistoryValues> {
    const { currentIndex, entries } = (await this.#target.session.call(
      'Page.getNavigationHistory',
    )) as unknown as HistoryValues;
    this.#waysBack.follow(entries, currentIndex);
    this.#place = entries[currentIndex]?.id ?? 0;
    for (const { id, transitionType } of entries) {
      if (transitionType === 'form_submit') {
        this.#formAnswers.add(id); // A reload takes that word away.
      }
    }
    if (entries[0]?.url !== 'about:blank') {
      return { currentIndex, entries };
    }
    // Each page began with an empty one, which is none of the person's. Its own ways back would lead there.
    if (currentIndex === 1 && entries.length === 2) {
      this.#order('Page.resetNavigationHistory');
    }
    return { currentIndex: currentIndex - 1, entries: entries.slice(1) };
  }

  async #refresh(change: Parameters<PageState['change']>[0]): Promise<void> {
    this.#state.change(change);
    this.#changes += 1;
    if (this.#isLooking) {
      return; // A page can change its address all the time, and its history can be long.
    }
    this.#isLooking = true;
    for (let seen = 0; seen !== this.#changes; ) {
      seen = this.#changes;
      const history = await this.#history().catch(() => null); // The page has gone.
      if (history) {
        const { currentIndex, entries } = history;
        this.#state.change({
          canGoBack: this.#isFullScreen || this.#waysBack.find(entries, currentIndex) !== undefined,
          canGoForward: currentIndex < entries.length - 1,
        });
      }
    }
    this.#isLooking = false;
  }
}

function isPress(input: WebInput): boolean {
  return (
    (input.kind === 'touch' && input.phase === 'start') ||
    (input.kind === 'mouse' && input.phase === 'press') ||
    (input.kind === 'key' && input.isDown) ||
    /^(text|composition|paste)$/.test(input.kind)
  );
}
