export type HttpFailureKind =
  | 'connectTimeout'
  | 'connectionError'
  | 'sendTimeout'
  | 'receiveTimeout'
  | 'badCertificate'
  | 'badResponse'
  | 'cancelled'
  | 'other';

/** Header names in lower case; a header that came several times is joined with ", ". */
export type HttpHeaders = Readonly<Record<string, string>>;

/**
 * Given for a whole client, or for one request, which then goes first. Times in milliseconds; of the first three, none means
 * no limit.
 */
export interface HttpSettings {
  readonly headers?: Readonly<Record<string, string>>;
  /** For name look-up, connect and TLS handshake together. */
  readonly connectTimeout?: number;
  /** The longest pause while the body goes out. */
  readonly sendTimeout?: number;
  /** The longest wait for the response head, and then between two chunks of the body. */
  readonly receiveTimeout?: number;
  /**
   * From the call to the last byte of the answer, the reader's own pauses included: a server that sends a byte now and then
   * keeps all other limits. Default: a minute.
   */
  readonly wholeTimeout?: number;
  /** Bytes of the answer, unpacked. Default: 8 MB. What isn't streamed ends at 32 MB, whatever is said here. */
  readonly largestAnswer?: number;
  /**
   * Default: true. At most 5 are followed, and only those that never repeat a request with a body: any for GET
   * and HEAD, and "see other" after other methods, with GET. Every other redirect is the answer itself.
   */
  readonly followRedirects?: boolean;
  /** Which statuses are an answer; the others reject with kind "badResponse". Default: 200 to 299. */
  readonly acceptStatus?: (status: number) => boolean;
  /** Connects over this kind of address only. */
  readonly addressFamily?: 4 | 6;
}

export interface HttpRequest extends HttpSettings {
  /** Default: "GET". */
  readonly method?: string;
  /** Absolute, or text that is appended to the client's base address. */
  readonly url: string;
  /** Added to the address; a null is left out. */
  readonly query?: Readonly<Record<string, string | number | boolean | null>>;
  /** Goes as it is: the caller writes its JSON, so that large integers stay exact, and names the content type. */
  readonly body?: string | Uint8Array | AsyncIterable<Uint8Array> | null;
  readonly signal?: AbortSignal;
}

export interface HttpResponse<Body = string> {
  readonly status: number;
  readonly headers: HttpHeaders;
  readonly body: Body;
  /** The address that answered, after redirects. */
  readonly url: string;
}

/**
 * Bodies come as text, so that the caller's own reader keeps large integers exact. No cookies, no proxy, and
 * a certificate that doesn't hold always ends the request. Every failure is an `HttpFailure`, except that the
 * error of a streamed request's own source comes as it is.
 */
export interface HttpClient {
  /** The body is read as UTF-8, whatever the server calls it. */
  send(request: HttpRequest): Promise<HttpResponse>;
  sendForBytes(request: HttpRequest): Promise<HttpResponse<Uint8Array>>;
  /**
   * Resolves at the response head. The server is held back while nobody reads; leaving the loop early ends
   * the request, and a body that is never read ends with `signal` or `close`.
   */
  sendForStream(request: HttpRequest): Promise<HttpResponse<AsyncIterable<Uint8Array>>>;
  /** Cancels what is under way and every later request. */
  close(): void;
}

export interface HttpClientOptions extends HttpSettings {
  readonly baseUrl?: string;
}

export type HttpClientFactory = (options?: HttpClientOptions) => HttpClient;

/** A request that got no acceptable answer. Whether a payment may have left is decided with `isUnsent`. */
export class HttpFailure extends Error {
  override readonly name = 'HttpFailure';

  constructor(
    readonly kind: HttpFailureKind,
    message: string,
    readonly status: number | null = null,
    readonly headers: HttpHeaders | null = null,
    readonly body: string | null = null,
  ) {
    super(message);
  }
}

const unsentKinds: ReadonlySet<HttpFailureKind> = new Set([
  'connectTimeout',
  'connectionError',
  'badCertificate',
]);

/** No byte of the request went out. After any other failure the server may have acted on it. */
export function isUnsent({ kind }: HttpFailure): boolean {
  return unsentKinds.has(kind);
}
