import type { HttpClient, HttpClientFactory } from '#/platform/http/http_client';
import { parseJsonOrNull } from '../../utils/parse_json_or_null';
import { withinDeadline } from './within_deadline';

const timeoutMs = 5_000;

export interface ProbeReply {
  /** Milliseconds, connecting included. */
  readonly latency: number;
  /** Null unless the node accepted the request and answered with JSON. */
  readonly json: unknown;
}

/** The one client of all probes over HTTP. A node that refuses a request has answered: it can be reached. */
export class ProbeHttp {
  readonly #http: HttpClient;

  constructor(clients: HttpClientFactory) {
    this.#http = clients({
      headers: { 'Content-Type': 'application/json' },
      connectTimeout: timeoutMs,
      sendTimeout: timeoutMs,
      receiveTimeout: timeoutMs,
      wholeTimeout: 2 * timeoutMs,
      acceptStatus: () => true,
    });
  }

  async post(url: string, body: unknown, deadline: number | null): Promise<ProbeReply> {
    const cancel = new AbortController();
    const start = performance.now();
    const { status, body: text } = await withinDeadline(
      this.#http.send({ method: 'POST', url, body: JSON.stringify(body), signal: cancel.signal }),
      deadline,
      () => cancel.abort('node probe deadline reached'),
    );
    return { latency: performance.now() - start, json: status === 200 ? parseJsonOrNull(text) : null };
  }
}
