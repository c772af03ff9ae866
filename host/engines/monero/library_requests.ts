import { HttpClient } from 'monero-ts';
import { HttpFailure, isUnsent } from '#/platform/http/http_client';
import { blocksPath, paymentPath } from './daemon_paths';
import type { DaemonPost } from './monero_daemon';

interface LibraryRequest {
  readonly uri: string;
  readonly body: string | Uint8Array;
}

/** What became of the last transaction that the library sent. */
export type Broadcast = 'accepted' | 'unsent' | 'unknown' | { readonly refusal: string };

/** `status` is there always. A refusal has a text at times, and its reasons as members that are true. */
type BroadcastAnswer = Readonly<Record<string, unknown>>;

/** These say nothing about the transaction itself. */
const noReasons = ['not_relayed', 'untrusted'];

/**
 * Carries the library's requests to the wallet's daemon. The library's own way there gives up after minutes only, and
 * tells nobody whether a payment has left.
 */
export class LibraryRequests {
  readonly #post: DaemonPost;
  /**
   * Runs when the library asks for blocks, and before it goes to sleep until they are there. Whatever is called in a
   * sleeping library breaks it.
   */
  onBlocksAsked: () => void = () => {};
  broadcast: Broadcast = 'unsent';

  /** There is one in a thread. */
  constructor(post: DaemonPost) {
    this.#post = post;
    HttpClient.request = (request: LibraryRequest) => this.#answer(request);
  }

  forgetBroadcast(): void {
    this.broadcast = 'unsent';
  }

  async #answer({ uri, body }: LibraryRequest) {
    const { pathname } = new URL(uri);
    if (pathname === blocksPath) {
      this.onBlocksAsked();
    }
    const isText = typeof body === 'string';
    const bytes = isText ? new TextEncoder().encode(body) : body;
    const answer = await (pathname === paymentPath ? this.#send(bytes) : this.#post(pathname, bytes));
    return {
      statusCode: answer.status,
      statusText: '',
      headers: {},
      body: isText ? new TextDecoder().decode(answer.body) : answer.body,
    };
  }

  async #send(body: Uint8Array) {
    this.broadcast = 'unknown';
    try {
      const answer = await this.#post(paymentPath, body);
      const said: BroadcastAnswer = JSON.parse(new TextDecoder().decode(answer.body));
      if (said.status) {
        this.broadcast = said.status === 'OK' ? 'accepted' : { refusal: refusalOf(said) };
      }
      return answer;
    } catch (error) {
      if (error instanceof HttpFailure && isUnsent(error)) {
        this.broadcast = 'unsent';
      }
      throw error;
    }
  }
}

function refusalOf(said: BroadcastAnswer): string {
  const reasons = Object.keys(said).filter((name) => said[name] === true && !noReasons.includes(name));
  return reasons.join(', ').replaceAll('_', ' ') || `${said.reason || said.status}`;
}
