/** Shows pages of strangers inside the app. None of them reaches the app, its data, or the files of the device. */
export interface WebViews {
  /** A view will be opened in a moment: what takes time begins now. */
  prepare(): void;
  open(options: WebViewOptions): WebView;
  /**
   * Ends all views and forgets what their pages kept: logins, storage, history. Nobody needs to wait for it: a view that
   * is opened meanwhile starts from nothing.
   */
  clear(): Promise<void>;
}

export interface WebViewOptions {
  /** "http:" or "https:". */
  readonly url: string;
  /**
   * Each is the body of a function that runs before the page's own scripts in every document that the view shows, but not
   * in frames within it. Its one parameter, `callHandler(name, ...values)`, asks the handler of that name and promises the
   * answer. A large library is best one of its own, the same for all views: it is sent only once.
   */
  readonly scripts?: readonly string[];
  onState(state: WebViewState): void;
  /**
   * Whether a frame may go there; if not, it stays where it is. Addresses that aren't the web's, such as "mailto:", come
   * here too, one for each touch. They open nothing in the view, whatever the answer is. `isForm`: something is sent there.
   */
  mayOpen?(url: string, isMainFrame: boolean, isForm?: boolean): boolean;
  /** Loading the page again would send a form again, such as an order. Without a listener the page stays as it is. */
  mayRepeat?(): Promise<boolean>;
  /** A link led to nothing that can be shown here, such as a file. */
  onFile?(): void;
  /** People chose more than 32 MB for the page, and it got nothing. */
  onFilesTooLarge?(): void;
  /** Somebody has clicked a link as people do to have its page beside this one. */
  onNewWindow?(url: string): void;
  /** Each window that the page opens is there at once, touched or not, and closes again unless this shows it. */
  onWindow?(window: WebWindow): void;
  /** Another page wants people to see this one, as when it sends something to a window that it has opened before. */
  onFront?(): void;
  /** The page has closed its own window, and the view with it. */
  onClosed?(): void;
  /** A document wants to see through the camera. True lets it, for this once. Without a listener none does. */
  onCapture?(request: WebCaptureRequest): Promise<boolean>;
  /** The page stands still until it is answered. Without a listener it is told "cancel". */
  onDialog?(dialog: WebDialog): Promise<WebDialogAnswer>;
  /**
   * Of a select, or what the page suggests for a field. Gives the index of the chosen entry, or null to leave all as it is.
   * A device may show its own list instead.
   */
  onList?(list: WebList): Promise<number | null>;
}

/** A window that a page has opened. */
export interface WebWindow {
  /** Where it leads; empty when the page fills it itself, or leads it on later. */
  readonly url: string;
  /** Somebody has touched the page for it. */
  readonly isWanted: boolean;
  /** Whose page can fill it, as long as no other page has come there; null for nobody's, empty for one that no site has. */
  readonly site: string | null;
  /** Its page lives until the view is closed, also without the one that opened it, and has the same scripts. */
  show(options: Omit<WebViewOptions, 'url' | 'scripts'>): WebView;
}

export interface WebCaptureRequest {
  /** Whoever wants to hear is refused, whatever the answer is. */
  readonly resources: readonly ('camera' | 'microphone')[];
  readonly caller: PageDocument;
  /** Like the caller's, of the page around it. */
  readonly pageOrigin: string | null;
}

export interface WebViewState {
  /** Of the page that is shown, not of the one that is loading. */
  readonly url: string;
  /** Whose page it is when it has no address: another page can fill it. */
  readonly site?: string | null;
  readonly title: string;
  /** How much of a page that is loading has come, from 0 to 1; 1 when nothing is loading. */
  readonly progress: number;
  readonly canGoBack: boolean;
  readonly canGoForward: boolean;
  /** Why there is no page to show. The surface is empty then, and `reload` tries again. */
  readonly failure: WebViewFailure | null;
}

export interface WebViewFailure {
  /**
   * "expired": it was the answer to a form, which would have to be sent again. "crashed": the page has ended, maybe by
   * itself. "ended": all pages have, and another one may have done it. "noBrowser": this device has nothing that shows pages.
   */
  readonly kind:
    | 'certificate'
    | 'offline'
    | 'notFound'
    | 'unreachable'
    | 'expired'
    | 'crashed'
    | 'ended'
    | 'noBrowser';
  /** The address that was to be shown. */
  readonly url: string;
  /** The system's own word for it, such as "ERR_CERT_DATE_INVALID". */
  readonly code: string;
}

export interface WebView {
  /** Shows the page and takes touch, keys and text. The page lives on when it is out of sight. */
  readonly surface: HTMLElement;
  load(url: string): void;
  reload(): void;
  stop(): void;
  goBack(): void;
  goForward(): void;
  /** The value of an expression in the page that is shown. While the next one loads it waits for that. */
  evaluate(script: string): Promise<unknown>;
  /** Answers the calls of the page's scripts. A later handler of that name takes the place of the first. */
  handle(name: string, answer: WebHandler): void;
  close(): Promise<void>;
}

/** What it throws reaches the page as a refusal without any detail. */
export type WebHandler = (values: readonly unknown[], caller: PageDocument) => Promise<string>;

/** One document in one frame; the next address in the same frame is another one. */
export interface PageDocument {
  /** As the browser knows it, whatever the page says; null for one that has none of its own, such as a sandboxed frame. */
  readonly origin: string | null;
  readonly isMainFrame: boolean;
  readonly ended: Promise<void>;
  /** Like the view's own, but in this document or not at all: what is meant for one site never reaches the next. */
  evaluate(script: string): Promise<unknown>;
}

export interface WebDialog {
  readonly kind: 'alert' | 'confirm' | 'prompt';
  /** The page's own words, of any length. */
  readonly message: string;
  readonly defaultText: string;
  /** The page needs no answer any more. */
  readonly ended: Promise<void>;
}

/** For "prompt" the text, for the others true; null for "cancel". */
export type WebDialogAnswer = string | true | null;

export interface WebList {
  readonly entries: readonly WebListEntry[];
  readonly ended: Promise<void>;
}

export interface WebListEntry {
  readonly text: string;
  /** The heading above it; empty without one. */
  readonly group: string;
  readonly isSelected: boolean;
  readonly isEnabled: boolean;
}
