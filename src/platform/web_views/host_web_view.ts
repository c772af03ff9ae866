import { reportUncaught } from '#/toolkit/report_uncaught';
import type { Clipboard } from '../clipboard/clipboard';
import { chooseFiles } from './choose_files';
import { pictureScale } from './picture_scale';
import { WebSurface } from './web_surface';
import type { PageDocument, WebHandler, WebView, WebViewOptions, WebViewState } from './web_views';
import type { HostDocument, WebAnswer, WebViewEvent, WebViewsHost } from './web_views_host';

/** Whoever touched a page so lately may want what it does, such as to copy, or to go on in another app. */
const touchLimitMs = 5_000;

export interface HostWebViewParts {
  readonly options: WebViewOptions;
  readonly number: number;
  readonly host: WebViewsHost;
  readonly clipboard: Clipboard;
  /** By their numbers in the host. */
  readonly scripts: readonly number[];
  readonly onClose: () => void;
  /** Shows a window that the host has opened. */
  readonly showWindow: (number: number, options: WebViewOptions) => HostWebView;
  /** The host has opened this view already. */
  readonly isWindow: boolean;
}

type Question = Exclude<Extract<WebViewEvent, { question: number }>, { kind: 'withdrawn' }>;

export class HostWebView implements WebView {
  readonly surface: HTMLElement;
  readonly #parts: HostWebViewParts;
  readonly #surface: WebSurface;
  readonly #handlers = new Map<string, WebHandler>();
  readonly #documents = new Map<number, { readonly caller: PageDocument; readonly end: () => void }>();
  /** What is asked in front of the person now, by the question's number. */
  readonly #open = new Map<number, PromiseWithResolvers<void>>();
  #state: WebViewState | null = null;
  #isEnded = false;

  constructor(parts: HostWebViewParts) {
    this.#parts = parts;
    const { clipboard, host, number } = parts;
    this.#surface = new WebSurface({
      clipboard,
      show: (size) => this.#send(host.show(number, size)),
      drawn: () => this.#send(host.drawn(number)),
      input: (input) => this.#send(host.input(number, input)),
    });
    this.surface = this.#surface.element;
    if (parts.isWindow) {
      this.#surface.start();
    } else {
      this.#start(parts.options.url);
    }
  }

  load(url: string): void {
    if (this.#hasCrashed()) {
      this.#start(url);
    } else {
      this.#send(this.#parts.host.load(this.#parts.number, url));
    }
  }

  reload(): void {
    const { failure } = this.#state ?? {};
    if (failure) {
      this.load(failure.url);
    } else {
      this.#go('again');
    }
  }

  stop(): void {
    this.#go('nowhere');
  }

  goBack(): void {
    this.#go('back');
  }

  goForward(): void {
    this.#go('forward');
  }

  evaluate(script: string): Promise<unknown> {
    return this.#parts.host.evaluate(this.#parts.number, null, script);
  }

  handle(name: string, answer: WebHandler): void {
    this.#handlers.set(name, answer);
  }

  async close(): Promise<void> {
    if (!this.#isEnded) {
      this.end();
      await this.#parts.host.close(this.#parts.number);
    }
  }

  /** The page has gone, or goes with all others. */
  end(): void {
    this.#isEnded = true;
    this.#parts.onClose();
    this.#surface.end();
    this.#endDocuments();
  }

  receive(event: WebViewEvent): void {
    const { options, clipboard } = this.#parts;
    switch (event.kind) {
      case 'picture':
        void this.#surface.draw(event.bytes, event.width);
        break;
      case 'blank':
        this.#surface.clear();
        break;
      case 'arrived':
        this.#surface.beginPage();
        break;
      case 'state':
        this.#state = event.state;
        if (event.state.failure) {
          this.#surface.clear();
        }
        if (this.#hasCrashed()) {
          this.#endDocuments();
        }
        options.onState(event.state);
        break;
      case 'documentEnded':
        this.#documents.get(event.document)?.end();
        this.#documents.delete(event.document);
        break;
      case 'withdrawn':
        this.#open.get(event.question)?.resolve();
        break;
      case 'field':
        // Above a sheet it would take the keys that people press for that.
        if (this.#surface.isInReach) {
          this.#surface.openPicker(event.field);
        }
        break;
      case 'focus':
        this.#surface.isWriting = event.isText;
        break;
      case 'menu':
        this.#surface.offer(event.text, event.canPaste);
        break;
      case 'file':
        options.onFile?.();
        break;
      case 'newWindow':
        options.onNewWindow?.(event.url);
        break;
      case 'window':
        this.#offerWindow(event);
        break;
      case 'front':
        options.onFront?.();
        break;
      case 'closed':
        this.#send(this.close());
        options.onClosed?.();
        break;
      case 'copied':
        // By then people may have copied something else, elsewhere in the app.
        if (this.#surface.isInReach && this.#surface.wasTouchedWithin(touchLimitMs)) {
          // Without the focus nothing can be copied, and then nobody waits for it.
          clipboard.writeText(event.text).catch(() => {});
        }
        break;
      default:
        void this.#answer(event);
    }
  }

  async #answer(event: Question): Promise<void> {
    const { host, number } = this.#parts;
    let answer: WebAnswer = null;
    const ended = Promise.withResolvers<void>();
    this.#open.set(event.question, ended);
    try {
      answer = await this.#answerTo(event, ended.promise);
    } catch (error) {
      reportUncaught(error);
    }
    this.#open.delete(event.question);
    this.#send(host.answer(number, event.question, answer));
  }

  async #answerTo(event: Question, ended: Promise<void>): Promise<WebAnswer> {
    const { options } = this.#parts;
    switch (event.kind) {
      case 'navigation': {
        const { url, isMainFrame, isForm, isRepeated } = event;
        const mayAsk = isOfTheWeb(url) || this.#surface.takeTouchWithin(touchLimitMs);
        const mayOpen = mayAsk && (options.mayOpen?.(url, isMainFrame, isForm) ?? true);
        return mayOpen && (!isRepeated || ((await options.mayRepeat?.()) ?? false));
      }
      case 'call': {
        const handler = this.#handlers.get(event.name);
        return handler ? handler(JSON.parse(event.values), this.#documentOf(event.document)) : null;
      }
      case 'dialog': {
        const { type: kind, message, defaultText } = event;
        return (await options.onDialog?.({ kind, message, defaultText, ended })) ?? null;
      }
      case 'list': {
        const { ended } = this.#documentOf(event.document);
        return (await options.onList?.({ entries: event.entries, ended })) ?? null;
      }
      case 'files': {
        // People would take it for a question of the sheet that lies above the page, and give the wallet's own files away.
        const choice = { ...event, onTooLarge: () => options.onFilesTooLarge?.() };
        const files = this.#surface.isInReach ? await chooseFiles(choice) : null;
        // They give it to the page that they see, and another one can have come there meanwhile.
        return this.#surface.isInSight ? files : null;
      }
      case 'capture': {
        const { resources, pageOrigin } = event;
        const caller = this.#documentOf(event.document);
        return (await options.onCapture?.({ resources, caller, pageOrigin })) ?? false;
      }
    }
  }

  #offerWindow({ view, url, isWanted, site }: Extract<WebViewEvent, { kind: 'window' }>): void {
    const { options, showWindow, host } = this.#parts;
    let isShown = false;
    options.onWindow?.({
      url,
      isWanted,
      site,
      show(own) {
        isShown = true;
        const window = showWindow(view, { url, scripts: options.scripts, ...own });
        if (isWanted) {
          window.#surface.noteTouch(); // Many lead on to another app.
        }
        return window;
      },
    });
    if (!isShown) {
      this.#send(host.close(view));
    }
  }

  #documentOf({ number, origin, isMainFrame }: HostDocument): PageDocument {
    const known = this.#documents.get(number);
    if (known) {
      return known.caller;
    }
    const { promise, resolve } = Promise.withResolvers<void>();
    const { host, number: view } = this.#parts;
    const caller: PageDocument = {
      origin,
      isMainFrame,
      ended: promise,
      evaluate: (script) => host.evaluate(view, number, script),
    };
    this.#documents.set(number, { caller, end: resolve });
    return caller;
  }

  #endDocuments(): void {
    for (const { end } of this.#documents.values()) {
      end();
    }
    this.#documents.clear();
    for (const { resolve } of this.#open.values()) {
      resolve();
    }
  }

  #start(url: string): void {
    const { host, number, scripts, options } = this.#parts;
    this.#state = null;
    const hasCamera = options.onCapture !== undefined;
    this.#send(host.open(number, { url, scripts, scale: pictureScale(), hasCamera }));
    this.#surface.start();
  }

  #go(where: Parameters<WebViewsHost['go']>[1]): void {
    this.#send(this.#parts.host.go(this.#parts.number, where));
  }

  #hasCrashed(): boolean {
    const kind = this.#state?.failure?.kind;
    return kind === 'crashed' || kind === 'ended' || kind === 'noBrowser';
  }

  /** What can't be done any more, because the page has gone, needs no one's attention. */
  #send(call: Promise<void>): void {
    call.catch(() => {});
  }
}

function isOfTheWeb(url: string): boolean {
  return /^(https?|about|blob|data):/i.test(url);
}
