import type { WebViewFailure, WebViewState } from '#/platform/web_views/web_views';

/** A page that changes its title all the time is heard that often. */
const intervalMs = 50;
/** In characters. The app reads addresses again and again, and a page can give itself one of two million. */
const longestUrl = 32_768;

/** What the app is told about a page. */
export class PageState {
  readonly #tell: (state: WebViewState) => void;
  #timer: NodeJS.Timeout | null = null;
  #isEnded = false;
  #now: WebViewState = {
    url: '',
    site: null,
    title: '',
    progress: 0,
    canGoBack: false,
    canGoForward: false,
    failure: null,
  };
  #told = this.#now;

  constructor(tell: (state: WebViewState) => void) {
    this.#tell = tell;
  }

  get now(): WebViewState {
    return this.#now;
  }

  change(change: Partial<WebViewState>): void {
    this.#now = { ...this.#now, ...change };
    const { url, site } = this.#told;
    const isSameSite = originOf(this.#now.url) === originOf(url) && this.#now.site === site;
    if (this.#now.failure || isSameSite) {
      this.#timer ??= setTimeout(() => this.#tellNow(), intervalMs);
    } else {
      // What another site's page asks at once would seem to come from the one before.
      this.#tellNow();
    }
  }

  fail(kind: WebViewFailure['kind'], url: string, code = ''): void {
    this.change({ url, title: '', failure: { kind, url, code }, progress: 1 });
  }

  /** `text` is what the browser says about the failure; its word for it may be somewhere in there. */
  nameFailure({ url, text }: { readonly url: string; readonly text: string }): void {
    const code = /\bERR_\w+/.exec(text)?.[0];
    if (code && this.#now.failure?.url === url) {
      this.fail(failureKind(code), url, code);
    }
  }

  end(): void {
    this.#isEnded = true;
  }

  #tellNow(): void {
    clearTimeout(this.#timer ?? undefined);
    this.#timer = null;
    this.#told = this.#now;
    if (!this.#isEnded) {
      const { url, failure } = this.#now;
      this.#tell({
        ...this.#now,
        url: readable(url),
        failure: failure && { ...failure, url: readable(failure.url) },
      });
    }
  }
}

/**
 * What is too long is told without what a page can change by itself. The rest is never cut: a name before an "@" would stand
 * there as the host.
 */
function readable(url: string): string {
  if (url.length <= longestUrl) {
    return url;
  }
  const short = url.replace(/[?#].*/s, '');
  return short.length <= longestUrl ? short : `${originOf(url)}/`;
}

export function originOf(url: string): string {
  return URL.canParse(url) ? new URL(url).origin : '';
}

function failureKind(code: string): WebViewFailure['kind'] {
  if (code.startsWith('ERR_CERT_')) {
    return 'certificate';
  }
  switch (code) {
    case 'ERR_INTERNET_DISCONNECTED':
      return 'offline';
    case 'ERR_NAME_NOT_RESOLVED':
      return 'notFound';
    case 'ERR_CACHE_MISS': // What would have to be asked for anew was the answer to a form.
      return 'expired';
    default:
      return 'unreachable';
  }
}
