import { BrowserUrl } from '#/core/browser/browser_url';
import { errorType } from '#/core/utils/error_type';
import { AppLogger } from '#/core/utils/logger';
import { decideNavigation } from '#/features/browser/domain/decide_navigation';
import type { Camera } from '#/platform/camera/camera';
import type { AppLifecycle } from '#/platform/lifecycle/app_lifecycle';
import type {
  WebCaptureRequest,
  WebDialog,
  WebDialogAnswer,
  WebList,
  WebView,
  WebViewFailure,
  WebViewOptions,
  WebViewState,
  WebViews,
  WebWindow,
} from '#/platform/web_views/web_views';
import { Cubit } from '#/toolkit/bloc';
import type { Cancel } from '#/toolkit/cancel';
import { Value } from '#/toolkit/value';
import { RampReturn } from '../domain/ramp_return';
import type { RampSession } from '../domain/ramp_session';
import { cameraAccess } from './camera_access';
import { CaptureWindow } from './capture_window';
import { grantsCapture, isMoonPayPage } from './provider_urls';

/** A window that the page has opened. */
interface MoonPayPopup {
  readonly view: WebView;
  /** Until the page has come to which it leads. */
  readonly isLoading: boolean;
  readonly failure: WebViewFailure | null;
}

/** A page that asks more often than this between two touches may not want to let go of people. */
const mostDialogs = 2;

export class MoonPayWidgetState extends Value<{
  /** Until the first page has come. */
  readonly isLoading: boolean;
  readonly hasFailed: boolean;
  /** It has failed because this device has nothing that shows pages. */
  readonly needsBrowser: boolean;
  readonly view: WebView | null;
  /** It lies above the page. */
  readonly popup: MoonPayPopup | null;
}> {}

/** What the page needs of the screen around it. */
export interface MoonPayScreen {
  /** Whether nothing covers it. */
  isOnTop(): boolean;
  finish(result: RampReturn | null): void;
  showDialog(site: string, dialog: WebDialog): Promise<WebDialogAnswer>;
  showList(list: WebList): Promise<number | null>;
  openExternally(url: string): void;
  /** Says that the app may not use the camera, and what can be done. */
  tellCameraBlocked(): void;
}

export interface MoonPayWidgetParts {
  readonly session: Pick<RampSession, 'url' | 'returnUrl'>;
  readonly webViews: WebViews;
  readonly camera: Camera;
  readonly lifecycle: AppLifecycle;
  readonly screen: MoonPayScreen;
}

/** Runs MoonPay's page for one order, until it goes to the return address or people leave it. */
export class MoonPayWidget extends Cubit<MoonPayWidgetState> {
  readonly #parts: MoonPayWidgetParts;
  readonly #returnUrl: URL;
  readonly #main = new CaptureWindow();
  #popup: CaptureWindow | null = null;
  #canGoBack = false;
  #isInForeground: boolean;
  #isFinished = false;
  #dialogs = 0;
  readonly #unobserve: Cancel;

  constructor(parts: MoonPayWidgetParts) {
    super(
      new MoonPayWidgetState({
        isLoading: true,
        hasFailed: false,
        needsBrowser: false,
        view: null,
        popup: null,
      }),
    );
    this.#parts = parts;
    this.#returnUrl = new URL(parts.session.returnUrl);
    const { lifecycle } = parts;
    this.#isInForeground = lifecycle.state === 'resumed' || lifecycle.state === 'inactive';
    this.#unobserve = lifecycle.observe((state) => {
      if (state === 'resumed') {
        this.#isInForeground = true;
      } else if (state !== 'inactive') {
        this.#isInForeground = false;
        this.#invalidateCaptures();
      }
    });
  }

  start(): void {
    const { session, webViews } = this.#parts;
    const view = webViews.open({
      ...this.#optionsOf(this.#main),
      url: session.url,
      onState: (state) => this.#follow(state),
      onWindow: (window) => this.#openPopup(window),
    });
    this.emit(this.state.copyWith({ view }));
  }

  retry(): void {
    this.#invalidateCaptures();
    this.emit(this.state.copyWith({ hasFailed: false, isLoading: true }));
    this.state.view?.reload();
  }

  /** The system's own way back. */
  goBack(): void {
    if (this.state.popup) {
      this.closePopup();
    } else if (this.#canGoBack) {
      this.state.view?.goBack();
    } else {
      this.finish(null);
    }
  }

  closePopup(): void {
    const { popup } = this.state;
    if (popup) {
      this.#invalidateCaptures();
      this.#popup = null;
      this.emit(this.state.copyWith({ popup: null }));
      close(popup.view);
    }
  }

  /** Somebody deals with the page, and is not just held back by its questions. */
  noteTouch(): void {
    this.#dialogs = 0;
  }

  /** Only the first result counts, though several events can tell of it. */
  finish(result: RampReturn | null): void {
    if (!this.#hasEnded) {
      this.#isFinished = true;
      this.#invalidateCaptures();
      this.#parts.screen.finish(result);
    }
  }

  override close(): void {
    this.#unobserve();
    this.#invalidateCaptures();
    const { view, popup } = this.state;
    super.close();
    for (const open of [popup?.view, view]) {
      if (open) {
        close(open);
      }
    }
  }

  get #hasEnded(): boolean {
    return this.#isFinished || this.isClosed;
  }

  #optionsOf(window: CaptureWindow): Pick<WebViewOptions, 'mayOpen' | 'onCapture' | 'onDialog' | 'onList'> {
    const { screen } = this.#parts;
    return {
      mayOpen: (url, isMainFrame) => this.#mayOpen(window, url, isMainFrame),
      onCapture: (request) => this.#mayCapture(window, request),
      onDialog: async (dialog) =>
        this.#mayDisturb() ? screen.showDialog(BrowserUrl.hostOf(window.url), dialog) : null,
      onList: async (list) => (this.#hasEnded ? null : screen.showList(list)),
    };
  }

  #follow({ url, progress, canGoBack, failure }: WebViewState): void {
    this.#canGoBack = canGoBack;
    this.#main.note(url);
    // Before the first page there is none.
    if (this.#hasEnded || this.#takeReturn(url) || url === '' || progress < 1) {
      return;
    }
    if (failure && !this.state.hasFailed) {
      AppLogger.w(`MoonPay: load failed: ${failure.code || failure.kind}`);
      this.#invalidateCaptures();
    }
    this.emit(
      this.state.copyWith({
        isLoading: false,
        hasFailed: failure !== null,
        needsBrowser: failure?.kind === 'noBrowser',
      }),
    );
  }

  #openPopup(window: WebWindow): void {
    if (this.#hasEnded || this.#takeReturn(window.url)) {
      return;
    }
    this.closePopup();
    this.#invalidateCaptures();
    const capture = new CaptureWindow();
    const view = window.show({
      ...this.#optionsOf(capture),
      onState: ({ url, progress, failure }) => {
        capture.note(url);
        if (this.#popup === capture) {
          // While somebody tries again, the view still tells of the old failure.
          const isTriedAgain = failure !== null && progress < 1;
          const isLoading = isTriedAgain || (isOfTheWeb(window.url) && !isOfTheWeb(url));
          this.emit(this.state.copyWith({ popup: { view, isLoading, failure } }));
        }
      },
      onClosed: () => {
        if (this.#popup === capture) {
          this.closePopup();
        }
      },
    });
    this.#popup = capture;
    this.emit(this.state.copyWith({ popup: { view, isLoading: isOfTheWeb(window.url), failure: null } }));
  }

  #mayOpen(window: CaptureWindow, url: string, isMainFrame: boolean): boolean {
    if (this.#hasEnded) {
      return false;
    }
    if (isMainFrame) {
      window.invalidate();
    }
    if (this.#takeReturn(url)) {
      return false;
    }
    const decision = decideNavigation(url, isMainFrame);
    if (decision === 'launchExternal') {
      this.#parts.screen.openExternally(url);
    }
    return decision === 'allow';
  }

  #takeReturn(url: string): boolean {
    const address = URL.canParse(url) ? new URL(url) : null;
    if (!address || !RampReturn.isReturn(address, this.#returnUrl)) {
      return false;
    }
    this.finish(RampReturn.fromUri(address));
    return true;
  }

  /** Any doubt denies it. The page may ask again. */
  async #mayCapture(window: CaptureWindow, request: WebCaptureRequest): Promise<boolean> {
    const { resources, caller, pageOrigin } = request;
    const { generation } = window;
    void caller.ended.then(() => window.invalidate());
    const isCurrent = () => this.#isActive(window) && window.generation === generation;
    const isTheirs = isMoonPayPage(caller.origin) && isMoonPayPage(pageOrigin);
    if (isCurrent() && isTheirs && grantsCapture(resources)) {
      try {
        const access = await cameraAccess(this.#parts.camera, isCurrent);
        if (access === 'granted') {
          return true;
        }
        if (access === 'blocked' && isCurrent() && this.#mayDisturb()) {
          this.#parts.screen.tellCameraBlocked();
        }
      } catch (error) {
        AppLogger.w(`MoonPay: camera access failed: ${errorType(error)}`);
      }
    }
    AppLogger.w(`MoonPay: denied ${resources.join()} for ${BrowserUrl.hostOf(caller.origin ?? 'no site')}`);
    return false;
  }

  /** Whether people see this window and nothing above it. */
  #isActive(window: CaptureWindow): boolean {
    return (
      !this.#hasEnded &&
      this.#isInForeground &&
      !this.state.hasFailed &&
      window === (this.#popup ?? this.#main) &&
      this.#parts.screen.isOnTop()
    );
  }

  /** Whether the page can have one more dialog in front of people. */
  #mayDisturb(): boolean {
    this.#dialogs += 1;
    return !this.#hasEnded && this.#dialogs <= mostDialogs;
  }

  #invalidateCaptures(): void {
    this.#main.invalidate();
    this.#popup?.invalidate();
  }
}

/** What the page fills itself has no such address. */
function isOfTheWeb(url: string): boolean {
  return /^https?:/i.test(url);
}

function close(view: WebView): void {
  view.close().catch((error) => AppLogger.w(`MoonPay: a page did not close: ${errorType(error)}`));
}
