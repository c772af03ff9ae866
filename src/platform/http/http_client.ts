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

export interface HttpRequest {
  readonly method?: string;
  /** Absolute, or relative to the client's base address. */
  readonly url: string;
  readonly query?: Readonly<Record<string, string | number | boolean | null>>;
  readonly headers?: Readonly<Record<string, string>>;
  /** Text and bytes go as they are; `json` is written losslessly by the caller and sent as JSON. */
  readonly body?: string | Uint8Array | AsyncIterable<Uint8Array> | null;
  readonly connectTimeout?: number;
  readonly sendTimeout?: number;
  readonly receiveTimeout?: number;
  readonly followRedirects?: boolean;
  /** Which statuses are an answer; the others reject with kind "badResponse". Default: 200 to 299. */
  readonly acceptStatus?: (status: number) => boolean;
  readonly signal?: AbortSignal;
}

export interface HttpResponse<Body = string> {
  readonly status: number;
  readonly headers: HttpHeaders;
  readonly body: Body;
  /** The address that answered, after redirects. */
  readonly url: string;
}

/** Bodies come as text, so that the caller's own reader keeps large integers exact. No cookies. */
export interface HttpClient {
  send(request: HttpRequest): Promise<HttpResponse>;
  sendForBytes(request: HttpRequest): Promise<HttpResponse<Uint8Array>>;
  /** Resolves at the response head; the time-out between two chunks is `receiveTimeout`. */
  sendForStream(request: HttpRequest): Promise<HttpResponse<AsyncIterable<Uint8Array>>>;
}

export interface HttpClientOptions {
  readonly baseUrl?: string;
  readonly headers?: Readonly<Record<string, string>>;
  readonly connectTimeout?: number;
  readonly sendTimeout?: number;
  readonly receiveTimeout?: number;
}

export type HttpClientFactory = (options?: HttpClientOptions) => HttpClient;

/**
 * A request that got no acceptable answer. Whether a payment may have left is decided from `kind`:
 * "connectTimeout", "connectionError" and "badCertificate" mean that no byte of the request went out.
 */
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
