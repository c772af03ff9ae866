/*
 * Requests a page and turns its head into metadata, with the empty value as the answer to any
 * failure. fetch() checks the address and puts one time limit around the whole work. #fetch()
 * follows redirects by hand, so that each target passes the same check before it is asked. Of the
 * final page only the start is read, and its bytes are decoded by the charset in the content type
 * before they are parsed.
 */
import { errorType } from '#/core/utils/error_type';
import { AppLogger } from '#/core/utils/logger';
import type { HttpClient, HttpClientFactory } from '#/platform/http/http_client';
import { token } from '#/toolkit/locator';
import { startTimer } from '#/toolkit/timers';
import { BookmarkMetadata } from './bookmark_metadata';
import { BookmarkMetadataParser } from './bookmark_metadata_parser';

const timeoutMs = 10_000;
/**
 * Counts requests, not redirects: the first page and at most five more.
 */
const mostRequests = 6;
const longestHead = 256 * 1024;
const redirects: readonly number[] = [301, 302, 303, 307, 308];
/**
 * The lookahead keeps longer names out: 'iso-8859-1' matches, 'iso-8859-15' does not.
 */
const latin1 = /charset\s*=\s*"?(iso-8859-1|latin1|windows-1252|us-ascii)(?![\w-])/i;

/**
 * Reads what pages say about themselves while nobody looks at them. So it asks public servers only, whatever a page or a
 * redirect names.
 */
export class BookmarkMetadataFetcher {
  readonly #http: HttpClient;

  constructor(http: HttpClientFactory) {
    this.#http = http({
      connectTimeout: timeoutMs,
      receiveTimeout: timeoutMs,
      followRedirects: false,
      // Redirects and errors must come back as answers, because #fetch decides by their status.
      acceptStatus: () => true,
      // Some sites answer browsers only.
      headers: { accept: 'text/html,application/xhtml+xml', 'user-agent': navigator.userAgent },
    });
  }

  /** Never fails: what can't be read has nothing to say. */
  async fetch(url: string): Promise<BookmarkMetadata> {
    if (!isFetchable(url)) {
      return BookmarkMetadata.empty;
    }
    const ending = new AbortController();
    // Covers all requests and the body together; the client's own timeouts alone would let several
    // slow answers add up.
    const cancelLimit = startTimer(timeoutMs, () => ending.abort());
    try {
      return await this.#fetch(url, ending.signal);
    } catch (error) {
      AppLogger.d(`BookmarkMetadataFetcher: page unreadable (${errorType(error)})`);
      return BookmarkMetadata.empty;
    } finally {
      cancelLimit();
      // No connection outlives the fetch.
      ending.abort();
    }
  }

  async #fetch(start: string, signal: AbortSignal): Promise<BookmarkMetadata> {
    let url = start;
    for (let request = 0; request < mostRequests; request += 1) {
      const { body, headers, status } = await this.#http.sendForStream({ url, signal });
      const type = headers['content-type'] ?? '';
      if (!redirects.includes(status)) {
        return status === 200 && isHtml(type)
          ? BookmarkMetadataParser.parse(decode(await readHead(body), type), url)
          : BookmarkMetadata.empty;
      }
      const target = headers.location?.trim();
      if (!target || !URL.canParse(target, url) || !isFetchable(new URL(target, url).href)) {
        break;
      }
      url = new URL(target, url).href;
    }
    return BookmarkMetadata.empty;
  }
}

export const bookmarkMetadataFetcherToken = token<BookmarkMetadataFetcher>('BookmarkMetadataFetcher');

/** Neither the device's own network nor a bare IP address. */
function isFetchable(address: string): boolean {
  // Parsing brings the host into one form, lower case and with IPv4 numbers written out, so the
  // patterns below needn't know other spellings.
  const url = URL.canParse(address) ? new URL(address) : null;
  // A dot at the end says that the name is complete, and changes nothing else.
  const host = url?.hostname.replace(/\.+$/, '') ?? '';
  return (
    url?.protocol === 'https:' &&
    host.includes('.') &&
    !host.includes(':') &&
    !/^[\d.]+$/.test(host) &&
    !/\.(localhost|local|internal|lan|home\.arpa)$/.test(host)
  );
}

function isHtml(contentType: string): boolean {
  // Drops the parameters: 'Text/HTML; charset=utf-8' counts as 'text/html'.
  const [type = ''] = contentType.split(';');
  return ['text/html', 'application/xhtml+xml'].includes(type.trim().toLowerCase());
}

async function readHead(body: AsyncIterable<Uint8Array>): Promise<Uint8Array> {
  const head = new Uint8Array(longestHead);
  // Latin1 gives one character per byte, so the tag can be found even in a chunk that starts in
  // the middle of a letter.
  const reader = new TextDecoder('latin1');
  let length = 0;
  for await (const chunk of body) {
    // Cuts the chunk to the room left, as set() throws when it would write past the end: after
    // 262,100 bytes, 44 of the next 1,000 are kept.
    head.set(chunk.subarray(0, longestHead - length), length);
    length = Math.min(longestHead, length + chunk.length);
    if (length === longestHead || /<\/head/i.test(reader.decode(chunk))) {
      break;
    }
  }
  return head.subarray(0, length);
}

function decode(bytes: Uint8Array, contentType: string): string {
  // Without a declared latin1 name the bytes are read as utf-8, where broken ones become U+FFFD
  // instead of an error.
  return new TextDecoder(latin1.test(contentType) ? 'latin1' : 'utf-8').decode(bytes);
}
