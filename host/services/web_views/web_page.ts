import { setTimeout as wait } from 'node:timers/promises';
import type { WebListEntry, WebViewFailure, WebViewState } from '#/platform/web_views/web_views';
import type {
  HostWebViewOptions,
  WebAnswer,
  WebField,
  WebFile,
  WebInput,
  WebViewEvent,
  WebViewSize,
} from '#/platform/web_views/web_views_host';
import type { DevToolsSession, DevToolsValues } from '../../browser/devtools_pipe';
import type { GivenFiles } from './given_files';
import { inputCommand } from './page_input';
import { ownWorldName, ownWorldScript, pageWorldScript } from './page_scripts';
import type { PageTarget, WebBrowser } from './web_browser';
import { type PageMessage, WebDocument } from './web_document';

/** A page may leave a new window blank first, and lead it on when its server has answered. */
const newWindowLimitMs = 10_000;
/** Frames beyond this are shown, but nobody listens to them. */
const frameLimit = 100;
/** A page that changes its title all the time is heard that often. */
const stateIntervalMs = 50;
/** A page that answers nothing for so long, when people want to leave it, is interrupted. */
const hangLimitMs = 500;
const longestText = 10_000;
/** When no picture has come for so long, the last one is looked at: it may not be what the page shows. */
const pictureCheckMs = 200;
/** The browser leaves pictures out while so many wait to be taken. It is told of each at once, so only a late one tells. */
const latePictureMs = 100;

interface Frame {
  readonly session: DevToolsSession;
  readonly document: Promise<WebDocument>;
  readonly number: number;
}

interface FrameValues {
  readonly id: string;
  readonly parentId?: string;
  readonly url: string;
  readonly urlFragment?: string;
  readonly unreachableUrl?: string;
}

interface PausedRequest {
  readonly requestId: string;
  readonly frameId: string;
  readonly request: { readonly url: string };
  /** Only when the server has answered, or can't be reached. */
  readonly responseStatusCode?: number;
  readonly responseErrorReason?: string;
  readonly responseHeaders?: readonly { readonly name: string; readonly value: string }[];
}

interface HistoryValues {
  readonly currentIndex: number;
  readonly entries: readonly { readonly id: number; readonly url: string }[];
}

/** One view: a page with its frames, which may run in several processes, each with a session of its own. */
export class WebPage {
  readonly #browser: WebBrowser;
  #target: PageTarget;
  readonly #tell: (event: WebViewEvent) => void;
  readonly #files: GivenFiles;
  readonly #scripts: readonly string[];
  readonly #frames = new Map<string, Frame>();
  readonly #questions = new Map<number, (answer: WebAnswer) => void>();
  #lastNumber = 0;
  /** Null while the view is out of sight. */
  #size: WebViewSize | null = null;
  #isPictureRight = false;
  #pictureTimer: NodeJS.Timeout | null = null;
  /** Pictures under way to the app. */
  #sentPictures = 0;
  /** The newest, while the app is still busy with those before it. */
  #nextPicture: string | null = null;
  #isLeaving = false;
  #departures = 0;
  #freeing: Promise<boolean> | null = null;
  /** What became of the last address that the app asked for. */
  #loadFailure = { url: '', text: '' };
  /** Whether a touch led to the window that comes next. */
  #isWindowWanted = false;
  #dialog: number | null = null;
  /** Where somebody touched a field last. */
  #fieldDocument: WebDocument | null = null;
  #stateTimer: NodeJS.Timeout | null = null;
  #state: WebViewState = {
    url: '',
    title: '',
    progress: 0,
    canGoBack: false,
    canGoForward: false,
    failure: null,
  };

  private constructor(
    browser: WebBrowser,
    target: PageTarget,
    scripts: readonly string[],
    files: GivenFiles,
    tell: (event: WebViewEvent) => void,
  ) {
    this.#browser = browser;
    this.#target = target;
    this.#scripts = [pageWorldScript(scripts)];
    this.#files = files;
    this.#tell = tell;
  }

  static async open(
    browser: WebBrowser,
    { url, scripts }: HostWebViewOptions,
    files: GivenFiles,
    tell: (event: WebViewEvent) => void,
  ): Promise<WebPage> {
    const target = await browser.newPage((window) => void page.#refuseWindow(window));
    const page = new WebPage(browser, target, scripts, files, tell);
    await page.#begin();
    page.load(url).catch(() => {}); // It was closed at once.
    return page;
  }

  async load(address: string): Promise<void> {
    const { href: url, protocol } = new URL(address);
    if (/^https?:$/.test(protocol) && (await this.#leave()) !== 'overtaken') {
      const { errorText } = await this.#target.session.call('Page.navigate', { url });
      this.#loadFailure = { url, text: String(errorText ?? '') };
      this.#nameFailure(this.#loadFailure);
    }
  }

  async go(where: 'back' | 'forward' | 'again' | 'nowhere'): Promise<void> {
    if (where === 'nowhere') {
      this.#order('Page.stopLoading');
      return;
    }
    const outcome = await this.#leave();
    if (outcome === 'replaced') {
      await this.load(this.#state.url);
    }
    if (outcome !== 'left') {
      return;
    }
    if (where === 'again') {
      this.#order('Page.reload');
      return;
    }
    const { currentIndex, entries } = await this.#history();
    const entry = entries[currentIndex + (where === 'back' ? -1 : 1)];
    if (entry) {
      this.#order('Page.navigateToHistoryEntry', { entryId: entry.id });
    }
  }

  async evaluate(number: number | null, script: string): Promise<unknown> {
    const frame =
      number === null
        ? this.#frames.get(this.#target.id)
        : [...this.#frames.values()].find((frame) => frame.number === number);
    if (!frame) {
      throw new Error('The page has gone.');
    }
    return (await frame.document).evaluate(script);
  }

  show(size: WebViewSize | null): void {
    if (size) {
      this.#order('Emulation.setDeviceMetricsOverride', { ...size, deviceScaleFactor: 0, mobile: true });
    }
    const wasShown = this.#size !== null;
    this.#size = size;
    this.#isPictureRight = false;
    if (!size) {
      this.#order('Page.stopScreencast');
      return;
    }
    if (!wasShown) {
      this.#sentPictures = 0;
      this.#nextPicture = null;
      this.#order('Page.bringToFront');
      this.#startPictures();
    }
    this.#checkPicture();
  }

  drawn(): void {
    this.#sentPictures = Math.max(0, this.#sentPictures - 1);
    if (this.#nextPicture !== null) {
      this.#sendPicture(this.#nextPicture);
    }
  }

  input(input: WebInput): void {
    // The browser's own page about a false certificate has a way on in spite of it.
    if (this.#state.failure) {
      return;
    }
    if (input.kind === 'value') {
      this.#fieldDocument?.tell('fill', input.value);
    } else {
      this.#order(...inputCommand(input));
    }
  }

  answer(question: number, answer: WebAnswer): void {
    const take = this.#questions.get(question);
    this.#questions.delete(question);
    take?.(answer);
  }

  async close(): Promise<void> {
    this.#isLeaving = true;
    this.#order('Page.handleJavaScriptDialog', { accept: false });
    this.#size = null;
    await this.#browser.closePage(this.#target.id);
    await this.#files.remove();
  }

  #startPictures(): void {
    this.#order('Page.startScreencast', { format: 'jpeg', quality: 85 });
  }

  /** After a change of size, and when it was kept waiting, the browser sometimes leaves out the last picture. */
  #checkPicture(): void {
    clearTimeout(this.#pictureTimer ?? undefined);
    this.#pictureTimer = setTimeout(() => {
      if (this.#size && !this.#isPictureRight && !this.#state.failure) {
        this.#order('Page.stopScreencast');
        this.#startPictures();
        this.#checkPicture();
      }
    }, pictureCheckMs);
  }

  async #begin(): Promise<void> {
    this.#listen();
    await this.#prepare(this.#target.session);
  }

  #sendPicture(data: string): void {
    const isBusy = this.#sentPictures === 2;
    this.#nextPicture = isBusy ? data : null;
    if (!isBusy) {
      this.#sentPictures += 1;
      this.#tell({ kind: 'picture', bytes: new Uint8Array(Buffer.from(data, 'base64')) });
    }
  }

  /** A command whose outcome shows by itself, or not at all when the page has gone. */
  #order(method: string, params?: DevToolsValues): void {
    this.#target.session.call(method, params).catch(() => {});
  }

  #listen(): void {
    const { session } = this.#target;
    session.on('Page.screencastFrame', ({ data, sessionId, metadata }) => {
      this.#order('Page.screencastFrameAck', { sessionId });
      if (this.#size) {
        const { deviceWidth, deviceHeight, timestamp } = metadata;
        const isLate = Date.now() - timestamp * 1000 > latePictureMs;
        this.#isPictureRight =
          !isLate && deviceWidth === this.#size.width && deviceHeight === this.#size.height;
        this.#checkPicture();
        this.#sendPicture(data);
      }
    });
    session.once('end', () => {
      if (session === this.#target.session) {
        this.#size = null;
      }
    });
    session.on('Page.frameStartedLoading', ({ frameId }) => this.#noteProgress(frameId, 0.1));
    session.on('Page.domContentEventFired', () => this.#noteProgress(this.#target.id, 0.7));
    session.on('Page.frameStoppedLoading', ({ frameId }) => this.#noteProgress(frameId, 1));
    session.on('Page.navigatedWithinDocument', ({ frameId, url }) => {
      if (frameId === this.#target.id) {
        void this.#refresh({ url });
      }
    });
    session.on('Page.javascriptDialogOpening', (dialog) => void this.#showDialog(dialog));
    session.on('Page.javascriptDialogClosed', () => this.#withdraw(this.#dialog));
    session.on('Inspector.targetCrashed', () => this.#fail('crashed', this.#state.url, ''));
  }

  /** Each session has the frames of one process. */
  async #prepare(session: DevToolsSession): Promise<void> {
    session.on('Page.frameNavigated', ({ frame }) => void this.#follow(session, frame));
    session.on('Page.frameDetached', ({ frameId }) => this.#forget(frameId, session));
    session.once('end', () => {
      for (const frameId of [...this.#frames.keys()]) {
        this.#forget(frameId, session);
      }
    });
    session.on('Page.frameStartedNavigating', ({ url, frameId }) =>
      this.#offerElsewhere(url, frameId === this.#target.id),
    );
    session.on('Page.windowOpen', ({ url, userGesture }) => {
      this.#isWindowWanted = userGesture;
      if (userGesture) {
        this.#offerElsewhere(url, true);
      }
    });
    session.on('Page.fileChooserOpened', (chooser) => void this.#chooseFiles(session, chooser));
    session.on('Fetch.requestPaused', (request) => this.#decide(session, request));
    session.on('Target.attachedToTarget', ({ sessionId, targetInfo }) => {
      const attached = this.#browser.session(sessionId);
      if (targetInfo.type === 'iframe') {
        this.#prepare(attached).catch(() => {}); // The frame has gone again.
      } else {
        attached.call('Runtime.runIfWaitingForDebugger').catch(() => {});
      }
    });
    // One after the other, but without waiting: a page that was paused answers some of them only when it runs.
    await Promise.all([
      session.call('Page.enable'),
      session.call('Page.setInterceptFileChooserDialog', { enabled: true }),
      session.call('Page.addScriptToEvaluateOnNewDocument', {
        source: ownWorldScript,
        worldName: ownWorldName,
      }),
      ...this.#scripts.map((source) => session.call('Page.addScriptToEvaluateOnNewDocument', { source })),
      session.call('Fetch.enable', { patterns: [{ resourceType: 'Document' }] }),
      session.call('Target.setAutoAttach', { autoAttach: true, waitForDebuggerOnStart: true, flatten: true }),
      session.call('WebAuthn.enable', {}).catch(() => {}),
      session.call('Emulation.setFocusEmulationEnabled', { enabled: true }).catch(() => {}),
      session.call('Emulation.setTouchEmulationEnabled', { enabled: true, maxTouchPoints: 5 }),
      session.call('Runtime.runIfWaitingForDebugger'),
    ]);
  }

  /** Hears what a frame's new document wants, as long as it is there. */
  async #follow(session: DevToolsSession, values: FrameValues): Promise<void> {
    const { id, parentId, unreachableUrl } = values;
    if (!parentId && id !== this.#target.id) {
      return; // Another page has taken its place.
    }
    this.#forget(id);
    if (!parentId) {
      // Inner frames go with the document around them.
      for (const frameId of [...this.#frames.keys()]) {
        this.#forget(frameId);
      }
      this.#isLeaving = false;
      if (unreachableUrl) {
        void this.#explain(session, unreachableUrl);
      } else {
        void this.#refresh({ url: values.url + (values.urlFragment ?? ''), title: '', failure: null });
      }
    }
    if (this.#frames.size === frameLimit || unreachableUrl) {
      return;
    }
    this.#lastNumber += 1;
    const frame: Frame = { session, number: this.#lastNumber, document: WebDocument.in(session, id) };
    this.#frames.set(id, frame);
    try {
      const document = await frame.document;
      while (this.#frames.get(id) === frame) {
        for (const message of await document.nextMessages()) {
          this.#receive(frame, document, message);
        }
      }
    } catch {
      // It has ended.
    }
  }

  #forget(frameId: string, session?: DevToolsSession): void {
    const frame = this.#frames.get(frameId);
    // A frame that moves to another process is told of by both.
    if (frame && (!session || frame.session === session)) {
      this.#frames.delete(frameId);
      this.#tell({ kind: 'documentEnded', document: frame.number });
    }
  }

  #receive(frame: Frame, document: WebDocument, [kind, ...values]: PageMessage): void {
    const { origin, isMainFrame } = document;
    const facts = { number: frame.number, origin, isMainFrame };
    switch (kind) {
      case 'call': {
        const [id, name, json] = values as [number, string, string];
        const question = this.#ask((answer) =>
          document.tell('answer', id, typeof answer === 'string', typeof answer === 'string' ? answer : ''),
        );
        this.#tell({ kind, question, document: facts, name, values: json });
        break;
      }
      case 'list': {
        const question = this.#ask((index) => typeof index === 'number' && document.tell('choose', index));
        this.#tell({ kind, question, document: facts, entries: values[0] as WebListEntry[] });
        break;
      }
      case 'field':
        this.#fieldDocument = document;
        this.#tell({ kind, field: values[0] as WebField });
        break;
      case 'elsewhere':
        this.#offerElsewhere(String(values[0]), document.isMainFrame);
        break;
      case 'title':
        this.#change({ title: String(values[0]) });
        break;
      case 'copy':
        this.#tell({ kind: 'copied', text: String(values[0]) });
        break;
    }
  }

  #ask(take: (answer: WebAnswer) => void): number {
    this.#lastNumber += 1;
    this.#questions.set(this.#lastNumber, take);
    return this.#lastNumber;
  }

  #withdraw(question: number | null): void {
    if (question !== null && this.#questions.delete(question)) {
      this.#tell({ kind: 'withdrawn', question });
    }
  }

  #decide(session: DevToolsSession, paused: PausedRequest): void {
    const { requestId, frameId, request, responseStatusCode, responseErrorReason, responseHeaders } = paused;
    const isMainFrame = frameId === this.#target.id;
    // The frame has gone, or goes elsewhere by now.
    const order = (method: string, params: DevToolsValues) =>
      session.call(method, { requestId, ...params }).catch(() => {});
    if (responseStatusCode !== undefined || responseErrorReason !== undefined) {
      // A server can lead on to another app.
      const location = responseHeaders?.find(({ name }) => name.toLowerCase() === 'location')?.value ?? '';
      if (URL.canParse(location) && this.#offerElsewhere(location, isMainFrame)) {
        void order('Fetch.failRequest', { errorReason: 'Aborted' });
      } else {
        void order('Fetch.continueRequest', {});
      }
      return;
    }
    this.#askMayOpen(request.url, isMainFrame, (mayOpen) => {
      void (mayOpen
        ? order('Fetch.continueRequest', { interceptResponse: true })
        : order('Fetch.failRequest', { errorReason: 'Aborted' }));
    });
  }

  /** True for an address that isn't the web's: it opens nothing here, but the app may know who takes it. */
  #offerElsewhere(url: string, isMainFrame: boolean): boolean {
    const isElsewhere = !/^(https?|about|blob|data|javascript|chrome-error):/i.test(url);
    if (isElsewhere) {
      this.#askMayOpen(url, isMainFrame, () => {});
    }
    return isElsewhere;
  }

  #askMayOpen(url: string, isMainFrame: boolean, take: (mayOpen: boolean) => void): void {
    const question = this.#ask((answer) => take(answer === true));
    this.#tell({ kind: 'navigation', question, url, isMainFrame });
  }

  /** Tells where the new window was to lead. It comes paused, and closed while it is paused it would hang its opener. */
  async #refuseWindow({ id, session }: PageTarget): Promise<void> {
    const isWanted = this.#isWindowWanted;
    this.#isWindowWanted = false;
    const asked = new Promise<string>((resolve) => {
      session.on('Fetch.requestPaused', ({ requestId, resourceType, request }) => {
        session.call('Fetch.failRequest', { requestId, errorReason: 'Aborted' }).catch(() => {});
        if (resourceType === 'Document') {
          resolve(request.url);
        }
      });
    });
    try {
      await Promise.all([session.call('Fetch.enable'), session.call('Runtime.runIfWaitingForDebugger')]);
      const url = isWanted ? await Promise.race([asked, wait(newWindowLimitMs, null, { ref: false })]) : null;
      if (url) {
        this.#tell({ kind: 'newWindow', url });
      }
    } catch {
      // The page closed it itself.
    } finally {
      await this.#browser.closePage(id);
    }
  }

  async #chooseFiles(session: DevToolsSession, { backendNodeId, mode }: DevToolsValues): Promise<void> {
    try {
      const { node } = await session.call('DOM.describeNode', { backendNodeId });
      const { attributes = [] } = node as { attributes?: readonly string[] };
      const accept = attributes[attributes.indexOf('accept') + 1] ?? '';
      const question = this.#ask(async (files) => {
        if (Array.isArray(files) && files.length > 0) {
          const paths = await this.#files.add(files as readonly WebFile[]);
          await session.call('DOM.setFileInputFiles', { files: paths, backendNodeId }).catch(() => {});
        }
      });
      this.#tell({
        kind: 'files',
        question,
        accept: attributes.includes('accept') ? accept : '',
        isMultiple: mode === 'selectMultiple',
      });
    } catch {
      // The field has gone.
    }
  }

  async #showDialog({ type, message, defaultPrompt }: DevToolsValues): Promise<void> {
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
    this.#dialog = this.#ask(close);
    this.#tell({
      kind: 'dialog',
      question: this.#dialog,
      type: type as 'alert' | 'confirm' | 'prompt',
      message: String(message).slice(0, longestText),
      defaultText: String(defaultPrompt ?? '').slice(0, longestText),
    });
  }

  /**
   * From here until the next document comes, the one that is shown can hold nobody back: neither by dialogs nor by a
   * script that never ends. "replaced": not even that helped, and a blank page has taken its place. "overtaken": people
   * want to go elsewhere by now.
   */
  async #leave(): Promise<'left' | 'replaced' | 'overtaken'> {
    this.#departures += 1;
    const departure = this.#departures;
    this.#freeing ??= this.#free().finally(() => {
      this.#freeing = null;
    });
    const isFree = await this.#freeing;
    return departure !== this.#departures ? 'overtaken' : isFree ? 'left' : 'replaced';
  }

  async #free(): Promise<boolean> {
    this.#isLeaving = true;
    this.#order('Page.handleJavaScriptDialog', { accept: false });
    // Else a page that is loading would seem to hang.
    this.#order('Page.stopLoading');
    const answer = this.#target.session.call('Runtime.evaluate', { expression: '0' }).then(
      () => true,
      () => true,
    );
    const answers = () => Promise.race([answer, wait(hangLimitMs, false, { ref: false })]);
    if (await answers()) {
      return true;
    }
    this.#order('Runtime.terminateExecution');
    if (await answers()) {
      return true;
    }
    const { id } = this.#target;
    const size = this.#size;
    this.#target = await this.#browser.newPage((window) => void this.#refuseWindow(window));
    void this.#browser.closePage(id);
    await this.#begin();
    this.#size = null;
    this.show(size);
    return false;
  }

  #noteProgress(frameId: string, progress: number): void {
    if (frameId === this.#target.id) {
      void this.#refresh({ progress });
    }
  }

  /** The browser's own page about the failure names it; that page itself is never shown. */
  async #explain(session: DevToolsSession, url: string): Promise<void> {
    this.#fail('unreachable', url, '');
    this.#nameFailure(this.#loadFailure);
    try {
      const { executionContextId: contextId } = await session.call('Page.createIsolatedWorld', {
        frameId: this.#target.id,
      });
      const { result } = await session.call('Runtime.evaluate', {
        contextId,
        expression: 'document.body.innerText',
      });
      this.#nameFailure({ url, text: (result as { value: string }).value });
    } catch {
      // The next page is there already.
    }
  }

  #nameFailure({ url, text }: { readonly url: string; readonly text: string }): void {
    const code = /\bERR_\w+/.exec(text)?.[0];
    if (code && this.#state.failure?.url === url) {
      this.#fail(failureKind(code), url, code);
    }
  }

  #fail(kind: WebViewFailure['kind'], url: string, code: string): void {
    void this.#refresh({ url, title: '', failure: { kind, url, code }, progress: 1 });
  }

  async #history(): Promise<HistoryValues> {
    const { currentIndex, entries } = (await this.#target.session.call(
      'Page.getNavigationHistory',
    )) as unknown as HistoryValues;
    // Each page began with an empty one, which is none of the person's.
    return entries[0]?.url === 'about:blank'
      ? { currentIndex: currentIndex - 1, entries: entries.slice(1) }
      : { currentIndex, entries };
  }

  async #refresh(change: Partial<WebViewState>): Promise<void> {
    this.#change(change);
    try {
      const { currentIndex, entries } = await this.#history();
      this.#change({ canGoBack: currentIndex > 0, canGoForward: currentIndex < entries.length - 1 });
    } catch {
      // The page has gone.
    }
  }

  #change(change: Partial<WebViewState>): void {
    this.#state = { ...this.#state, ...change };
    this.#stateTimer ??= setTimeout(() => {
      this.#stateTimer = null;
      this.#tell({ kind: 'state', state: this.#state });
    }, stateIntervalMs);
  }
}

function failureKind(code: string): WebViewFailure['kind'] {
  if (/^ERR_(CERT|SSL|BAD_SSL)/.test(code)) {
    return 'certificate';
  }
  switch (code) {
    case 'ERR_INTERNET_DISCONNECTED':
      return 'offline';
    case 'ERR_NAME_NOT_RESOLVED':
      return 'notFound';
    default:
      return 'unreachable';
  }
}
