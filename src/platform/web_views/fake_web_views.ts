import type { PageDocument, WebHandler, WebView, WebViewOptions, WebViewState, WebViews } from './web_views';

/** A view whose page is played by the test. */
export class FakeWebView implements WebView {
  readonly surface = document.createElement('div');
  /** What the app did with it, in order: "load https://a.com", "reload", "close". */
  readonly actions: string[] = [];
  /** What `evaluate` gives, by script. */
  readonly values = new Map<string, unknown>();
  readonly #handlers = new Map<string, WebHandler>();
  #document = Promise.withResolvers<void>();
  #state: WebViewState;

  constructor(readonly options: WebViewOptions) {
    this.#state = {
      url: options.url,
      title: '',
      progress: 1,
      canGoBack: false,
      canGoForward: false,
      failure: null,
    };
  }

  load(url: string): void {
    this.actions.push(`load ${url}`);
  }

  reload(): void {
    this.actions.push('reload');
  }

  stop(): void {
    this.actions.push('stop');
  }

  goBack(): void {
    this.actions.push('back');
  }

  goForward(): void {
    this.actions.push('forward');
  }

  async evaluate(script: string): Promise<unknown> {
    return this.values.get(script);
  }

  handle(name: string, answer: WebHandler): void {
    this.#handlers.set(name, answer);
  }

  async close(): Promise<void> {
    this.actions.push('close');
    this.#document.resolve();
  }

  /** The view tells something new. Another address ends the document that was shown. */
  show(change: Partial<WebViewState>): void {
    if (change.url !== undefined && change.url !== this.#state.url) {
      this.#document.resolve();
      this.#document = Promise.withResolvers<void>();
    }
    this.#state = { ...this.#state, ...change };
    this.options.onState(this.#state);
  }

  /** The page opens a window. Null when the app doesn't show it. */
  openWindow(url = '', isWanted = true): FakeWebView | null {
    let shown: FakeWebView | null = null;
    this.options.onWindow?.({
      url,
      isWanted,
      site: new URL(this.#state.url).origin,
      show(options) {
        shown = new FakeWebView({ url, ...options });
        return shown;
      },
    });
    return shown;
  }

  /** A script of the page that is shown calls a handler. */
  async call(name: string, values: readonly unknown[], caller: Partial<PageDocument> = {}): Promise<string> {
    const handler = this.#handlers.get(name);
    if (!handler) {
      throw new Error(`The page called "${name}", which nobody answers.`);
    }
    return handler(values, {
      origin: new URL(this.#state.url).origin,
      isMainFrame: true,
      ended: this.#document.promise,
      evaluate: (script) => this.evaluate(script),
      ...caller,
    });
  }
}

export class FakeWebViews implements WebViews {
  readonly views: FakeWebView[] = [];
  /** How often everything was forgotten. */
  clears = 0;

  prepare(): void {}

  open(options: WebViewOptions): FakeWebView {
    const view = new FakeWebView(options);
    this.views.push(view);
    return view;
  }

  async clear(): Promise<void> {
    this.clears += 1;
  }
}
