import type { DevToolsSession, DevToolsValues } from '../../browser/devtools_pipe';

export interface PausedRequest {
  readonly requestId: string;
  readonly frameId: string;
  readonly request: { readonly url: string; readonly method: string };
  /** Only when the server has answered, or can't be reached. */
  readonly responseStatusCode?: number;
  readonly responseErrorReason?: string;
  readonly responseHeaders?: readonly { readonly name: string; readonly value: string }[];
}

export interface Navigation {
  readonly url: string;
  readonly isMainFrame: boolean;
  /** It is the answer to a form, which is sent there. */
  readonly isForm: boolean;
  /** It would send a form once more that people have sent already. */
  readonly isRepeated: boolean;
}

type AskMayOpen = (navigation: Navigation, take: (mayOpen: boolean) => void) => void;

/** Lets the app decide where frames go. */
export class NavigationGuard {
  readonly #ask: AskMayOpen;
  readonly #expect: (url: string) => void;
  /** The browser's own word for how the page itself comes to its next document. */
  #type = '';
  #isForm = false;
  #isFormNext = false;
  #mayBeForm = false;

  /** `expect` hears of each page that is about to come. */
  constructor(ask: AskMayOpen, expect: (url: string) => void) {
    this.#ask = ask;
    this.#expect = expect;
  }

  /** The page itself is about to send a form, or may have done so before anybody could hear of it. */
  noteForm(): void {
    this.#isFormNext = true;
  }

  /**
   * Whether the page can be the answer to a form. A site's own service worker can have sent that, and would send it again:
   * then nobody is asked here.
   */
  get mayBeForm(): boolean {
    return this.#mayBeForm;
  }

  begin(url: string, type: string, isMainFrame: boolean): void {
    if (isMainFrame) {
      this.#type = type;
      this.#isForm = false;
      if (!/^reload|sameDocument$/i.test(type)) {
        this.#mayBeForm = this.#isFormNext || type.startsWith('history');
        this.#isFormNext = false;
      }
      if (/^(about|blob):/i.test(url)) {
        this.#expect(url); // Nobody is asked for it.
      }
    }
    this.offerElsewhere(url, isMainFrame);
  }

  get isReturn(): boolean {
    return this.#type.startsWith('history');
  }

  /** The way back led to the answer to a form, which the browser has kept or doesn't show again. */
  get hasReturnedToForm(): boolean {
    return this.#isForm && this.isReturn;
  }

  /** Each document's request waits here twice: before it leaves, and when it is answered. */
  decide(session: DevToolsSession, paused: PausedRequest, isMainFrame: boolean): void {
    const { requestId, request, responseStatusCode, responseErrorReason, responseHeaders } = paused;
    // The frame has gone, or goes elsewhere by now.
    const order = (method: string, params: DevToolsValues = {}) =>
      void session.call(method, { requestId, ...params }).catch(() => {});
    const refuse = () => order('Fetch.failRequest', { errorReason: 'Aborted' });
    if (responseStatusCode === undefined && responseErrorReason === undefined) {
      const { method, url } = request;
      const isForm = method === 'POST';
      if (isMainFrame) {
        this.#isForm = isForm;
        this.#mayBeForm = isForm;
      }
      const isRepeated = isMainFrame && isForm && this.#type.startsWith('reload');
      this.#ask({ url, isMainFrame, isForm, isRepeated }, (mayOpen) =>
        mayOpen ? order('Fetch.continueRequest', { interceptResponse: true }) : refuse(),
      );
      return;
    }
    // A server can lead on to another app.
    const header = (wanted: string) =>
      responseHeaders?.find(({ name }) => name.toLowerCase() === wanted)?.value ?? '';
    const location = header('location');
    if (URL.canParse(location) && this.offerElsewhere(location, isMainFrame)) {
      refuse();
    } else {
      // For these the page before stays.
      const isFile = /^\s*attachment\s*(;|$)/i.test(header('content-disposition'));
      const isEmpty = responseStatusCode === 204 || responseStatusCode === 205;
      if (isMainFrame && location === '' && !isFile && !isEmpty) {
        this.#expect(request.url);
      }
      order('Fetch.continueRequest');
    }
  }

  /** True for an address that isn't the web's: it opens nothing here, but the app may know who takes it. */
  offerElsewhere(url: string, isMainFrame: boolean): boolean {
    const isElsewhere = !/^(https?|about|blob|data|javascript|chrome-error):/i.test(url);
    if (isElsewhere) {
      this.#ask({ url, isMainFrame, isForm: false, isRepeated: false }, () => {});
    }
    return isElsewhere;
  }
}
