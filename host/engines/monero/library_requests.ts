import { HttpClient } from 'monero-ts';
import { blocksPath, paymentPath } from './daemon_paths';
import type { DaemonPost } from './daemon_post';

interface LibraryRequest {
  readonly uri: string;
  readonly body: string | Uint8Array;
}

/** The library hands over only what the daemon has already: its own way there tells nobody whether a payment has left. */
const taken = '{"status":"OK"}';

/** Carries the library's requests to the wallet's daemon. The library's own way there gives up after minutes only. */
export class LibraryRequests {
  readonly #post: DaemonPost;
  /**
   * Runs when the library asks for blocks, and before it goes to sleep until they are there. Whatever is called in a
   * sleeping library breaks it.
   */
  onBlocksAsked: () => void = () => {};

  /** There is one in a thread. */
  constructor(post: DaemonPost) {
    this.#post = post;
    HttpClient.request = (request: LibraryRequest) => this.#answer(request);
  }

  async #answer({ uri, body }: LibraryRequest) {
    const { pathname } = new URL(uri);
    if (pathname === paymentPath) {
      return { statusCode: 200, statusText: '', headers: {}, body: taken };
    }
    if (pathname === blocksPath) {
      this.onBlocksAsked();
    }
    const isText = typeof body === 'string';
    const bytes = isText ? new TextEncoder().encode(body) : body;
    const answer = await this.#post(pathname, bytes);
    return {
      statusCode: answer.status,
      statusText: '',
      headers: {},
      body: isText ? new TextDecoder().decode(answer.body) : answer.body,
    };
  }
}
