import type { HttpHeaders } from './http_client';

export interface HttpHostRequest {
  readonly method: string;
  readonly url: string;
  readonly headers: HttpHeaders;
  readonly body: Uint8Array | null;
  readonly connectTimeout: number;
  readonly sendTimeout: number;
  readonly receiveTimeout: number;
  readonly followRedirects: boolean;
}

export interface HttpHostResponse {
  readonly status: number;
  readonly headers: HttpHeaders;
  readonly url: string;
  readonly body: Uint8Array;
}

export interface HttpHost {
  /** `id` is the caller's name for the request, by which it can be cancelled. */
  send(id: number, request: HttpHostRequest): Promise<HttpHostResponse>;
  cancel(id: number): Promise<void>;
}

export interface HttpHostEvents {
  'http.chunk': [id: number, bytes: Uint8Array];
}
