import type { WebViewSize } from '#/platform/web_views/web_views_host';
import type { DevToolsValues } from '../../browser/devtools_pipe';

/** When no picture has come for so long, the last one is looked at: it may not be what the page shows. */
const pictureCheckMs = 200;
/** The browser leaves pictures out while so many wait to be taken. It is told of each at once, so only a late one tells. */
const latePictureMs = 100;
/** A picture can't have been on its way for longer: then somebody has set the clock. */
const oldestPictureMs = 2_000;
/** A page that was answered comes sooner, or not at all. */
const longestArrivalMs = 500;
/** As many are under way to the app at the same time. */
const mostSent = 2;

export interface Picture {
  /** JPEG in Base64. */
  readonly data: string;
  readonly metadata: {
    readonly deviceWidth: number;
    readonly deviceHeight: number;
    /** How large people see the page's own pixels. */
    readonly pageScaleFactor: number;
    /** Seconds since 1970. */
    readonly timestamp: number;
  };
}

/** Has the browser draw a page while somebody sees it, as fast as the app takes the pictures. */
export class PagePictures {
  readonly #order: (method: string, params?: DevToolsValues) => void;
  readonly #send: (picture: Uint8Array, width: number) => void;
  /** Null while the view is out of sight. */
  #size: WebViewSize | null = null;
  #isRight = false;
  /** When the page that is shown has come, or its newest picture was taken. They can come in another order. */
  #since = 0;
  /** Until then another page may come, on the clock of `performance`. */
  #awaitedUntil = 0;
  #isPageSent = false;
  #timer: NodeJS.Timeout | null = null;
  #sent = 0;
  #scale = 1;
  #lastCame = 0;
  /** The newest, while the app is still busy with those before it. */
  #next: Picture | null = null;

  constructor(
    order: (method: string, params?: DevToolsValues) => void,
    send: (picture: Uint8Array, width: number) => void,
  ) {
    this.#order = order;
    this.#send = send;
  }

  get areSeen(): boolean {
    return this.#size !== null;
  }

  /** False while people may still see the page before. Whatever they press by then is meant for that one. */
  get showThisPage(): boolean {
    return this.#isPageSent && performance.now() >= this.#awaitedUntil;
  }

  /** The browser counts places in pixels of the page, and people touch the last picture. */
  get scale(): number {
    return this.#scale;
  }

  /** On the clock of `performance`. */
  get lastCame(): number {
    return this.#lastCame;
  }

  /** Has the browser draw the page also if it stands still. */
  expectNext(): void {
    this.#isRight = false;
    this.#checkSoon();
  }

  show(size: WebViewSize | null): void {
    if (size) {
      this.#order('Emulation.setDeviceMetricsOverride', {
        ...size,
        deviceScaleFactor: 0,
        mobile: true,
        // Some pages ask people to turn their phone.
        screenOrientation:
          size.width > size.height
            ? { type: 'landscapePrimary', angle: 90 }
            : { type: 'portraitPrimary', angle: 0 },
      });
    }
    const wasShown = this.#size !== null;
    this.#size = size;
    this.#isRight = false;
    if (!size) {
      this.end();
      this.#order('Page.stopScreencast');
      this.#order('Emulation.setFocusEmulationEnabled', { enabled: false });
      // Without a window all pages count as seen, and draw and compute at full speed. One that was frozen does so no more.
      this.#order('Page.setWebLifecycleState', { state: 'frozen' });
      this.#order('Page.setWebLifecycleState', { state: 'active' });
      return;
    }
    if (!wasShown) {
      this.#sent = 0;
      this.#next = null;
      this.#order('Emulation.setFocusEmulationEnabled', { enabled: true });
      this.#order('Page.bringToFront');
      this.#start();
    }
    this.#checkSoon();
  }

  /** Another page has taken the place of the one that was shown. */
  beginAnew(): void {
    const size = this.#size;
    this.#size = null;
    if (size) {
      this.show(size);
    }
  }

  /**
   * The first pictures of another site's page can be there before anybody has told its name. Zero: it is known. One that
   * nobody can name stays hidden, wherever it says that it goes next.
   */
  awaitPage(limitMs = longestArrivalMs): void {
    const until = performance.now() + limitMs;
    this.#awaitedUntil = limitMs === 0 ? until : Math.max(this.#awaitedUntil, until);
  }

  /** What the page before has drawn is not to stand under the name of this one, which may take long to draw anything. */
  beginPage(): void {
    this.#since = Date.now();
    this.#awaitedUntil = 0;
    this.#isPageSent = false;
    this.#isRight = false;
    this.#next = null;
    if (this.#size) {
      this.#checkSoon();
    }
  }

  end(): void {
    this.#size = null;
    clearTimeout(this.#timer ?? undefined);
  }

  /** What is not to be seen is left out: the browser's own page about a failure. */
  take(picture: Picture, isToBeSeen: boolean): void {
    if (!this.#size) {
      return;
    }
    const { deviceWidth, deviceHeight, pageScaleFactor, timestamp } = picture.metadata;
    const lead = this.#since - timestamp * 1000;
    if (lead > 0 && lead < oldestPictureMs) {
      // After a small step of the clock it is the newest in spite of that.
      this.expectNext();
      return;
    }
    if (performance.now() < this.#awaitedUntil) {
      this.expectNext();
      return;
    }
    this.#since = timestamp * 1000;
    this.#lastCame = performance.now();
    this.#scale = pageScaleFactor;
    const isLate = Date.now() - timestamp * 1000 > latePictureMs;
    this.#isRight = !isLate && deviceWidth === this.#size.width && deviceHeight === this.#size.height;
    this.#checkSoon();
    if (isToBeSeen) {
      this.#offer(picture);
    } else {
      this.#next = null;
    }
  }

  drawn(): void {
    this.#sent = Math.max(0, this.#sent - 1);
    if (this.#next !== null) {
      this.#offer(this.#next);
    }
  }

  #start(): void {
    this.#order('Page.startScreencast', { format: 'jpeg', quality: 85 });
  }

  /** After a change of size, and when it was kept waiting, the browser sometimes leaves out the last picture. */
  #checkSoon(): void {
    clearTimeout(this.#timer ?? undefined);
    this.#timer = setTimeout(() => {
      if (this.#size && !this.#isRight) {
        this.#order('Page.stopScreencast');
        this.#start();
        this.#checkSoon();
      }
    }, pictureCheckMs);
  }

  #offer(picture: Picture): void {
    const isBusy = this.#sent === mostSent;
    this.#next = isBusy ? picture : null;
    if (!isBusy) {
      this.#sent += 1;
      this.#isPageSent = true;
      this.#send(new Uint8Array(Buffer.from(picture.data, 'base64')), picture.metadata.deviceWidth);
    }
  }
}
