import { HttpFailure } from '#/platform/http/http_client';
import { BodyReader } from '../../services/http/body_reader';
import { HttpConnections } from '../../services/http/http_connections';
import { paymentPath } from './daemon_paths';
import type { DaemonAnswer, DaemonPost } from './daemon_post';

/** What a daemon tells of itself; the rest is of no use here. */
export interface DaemonInfo {
  readonly nettype: string;
  /** False while it still lacks blocks that its network has. */
  readonly synchronized?: boolean;
  /** How many blocks it has. */
  readonly height: number;
}

const connectLimitMs = 5_000;
const infoLimitMs = 8_000;
const answerLimitMs = 20_000;
/** Daemons read a thousand blocks before they begin to answer. */
const blocksLimitMs = 60_000;
/** For all bytes of many blocks, over a slow line. Other answers are short. */
const wholeBlocksLimitMs = 10 * 60_000;
/** "<". Those of daemons begin with "{" or with a one. */
const startOfPage = 0x3c;
const redirects = new Set([301, 302, 303, 307, 308]);
/** Twice what a daemon puts into one answer. */
const largestBody = 200 * 1024 * 1024;

/** A Monero daemon at "host:port", over TLS where it speaks it with a certificate that holds, else without. */
export class MoneroDaemon {
  readonly #address: string;
  readonly #connections: HttpConnections;
  readonly #closing = new AbortController();
  readonly #ending: AbortSignal;
  #origin: Promise<string> | null = null;
  #asking: Promise<DaemonInfo> | null = null;

  /** `ending` breaks off payments too. */
  constructor(address: string, ending: AbortSignal, connections = new HttpConnections()) {
    this.#address = address;
    this.#ending = ending;
    this.#connections = connections;
  }

  readonly post: DaemonPost = async (path, body) => {
    const limit = path.endsWith('.bin') ? blocksLimitMs : answerLimitMs;
    const signal = path === paymentPath ? this.#ending : this.#closing.signal;
    const answer = await this.#exchange(await this.#findOrigin(), path, body, limit, signal);
    // The sign-in page of a hotel's network, which the library would take for a broken daemon.
    if (answer.body[0] === startOfPage || redirects.has(answer.status)) {
      throw new HttpFailure('badResponse', 'the answer is not that of a Monero daemon');
    }
    return answer;
  };

  /** Looks for it ahead of the first request, which would learn of a failure too. */
  seek(): void {
    this.#findOrigin().catch(() => {});
  }

  /** Whoever asks before the answer is there shares it. */
  info(): Promise<DaemonInfo> {
    this.#asking ??= this.#findOrigin()
      .then((origin) => this.#readInfo(origin))
      .finally(() => {
        this.#asking = null;
      });
    return this.#asking;
  }

  /** Whoever waits for an answer waits no longer, but for that to a payment: its sender would be left in doubt. */
  close(): void {
    this.#closing.abort(new HttpFailure('cancelled', 'the wallet has left this daemon'));
  }

  /** Once found it stays, so that nobody on the way can turn TLS off. */
  #findOrigin(): Promise<string> {
    this.#origin ??= this.#probe().catch((error) => {
      this.#origin = null;
      throw new HttpFailure(
        'connectionError',
        `no Monero daemon answers at ${this.#address}: ${error.message}`,
      );
    });
    return this.#origin;
  }

  async #probe(): Promise<string> {
    const origins = [`https://${this.#address}`, `http://${this.#address}`];
    const [secure, plain] = await Promise.allSettled(
      origins.map(async (origin) => {
        await this.#readInfo(origin);
        return origin;
      }),
    );
    if (secure?.status === 'fulfilled') {
      return secure.value;
    }
    if (plain?.status === 'fulfilled') {
      return plain.value;
    }
    throw plain?.reason;
  }

  async #readInfo(origin: string): Promise<DaemonInfo> {
    const { body } = await this.#exchange(origin, '/get_info', new Uint8Array(), infoLimitMs);
    const info: DaemonInfo = JSON.parse(new TextDecoder().decode(body));
    if (!Number.isSafeInteger(info.height)) {
      throw new SyntaxError('the answer is not that of a Monero daemon');
    }
    return info;
  }

  async #exchange(
    origin: string,
    path: string,
    body: Uint8Array,
    receiveTimeout: number,
    signal = this.#closing.signal,
  ): Promise<DaemonAnswer> {
    const response = await this.#connections.send(
      {
        method: 'POST',
        url: new URL(path, origin),
        headers: { 'content-type': 'application/json', 'content-length': String(body.length) },
        body: pieces(body),
        connectTimeout: connectLimitMs,
        sendTimeout: receiveTimeout,
        receiveTimeout,
        addressFamily: null,
      },
      signal,
    );
    const wholeLimit = path.endsWith('.bin') ? wholeBlocksLimitMs : receiveTimeout;
    const answer = await new BodyReader(response, receiveTimeout).all(largestBody, wholeLimit);
    return { status: response.statusCode ?? 0, body: answer };
  }
}

async function* pieces(body: Uint8Array): AsyncGenerator<Uint8Array> {
  if (body.length > 0) {
    yield body;
  }
}
