import { HttpClient } from 'monero-ts';
import { nothingNew, poolOf } from './daemon_answers';
import { blocksPath, hashesPath, paymentPath, poolPath } from './daemon_paths';
import type { DaemonAnswer, DaemonPost } from './daemon_post';
import { MessageReader } from './storage_message';

interface LibraryRequest {
  readonly uri: string;
  readonly body: string | Uint8Array;
}

/** The library hands over only what the daemon has already: its own way there tells nobody whether a payment has left. */
const taken = '{"status":"OK"}';
const aboutDaemon = 'get_info';
const lastBlocks = 'getblockheadersrange';
/** What a request for blocks may want besides or instead. */
const withPool = 1;
const onlyPool = 2;

/** Carries the library's requests to the wallet's daemon. The library's own way there gives up after minutes only. */
export class LibraryRequests {
  readonly #post: DaemonPost;
  /**
   * Runs when the library asks for blocks, and before it goes to sleep until they are there. Whatever is called in a
   * sleeping library breaks it.
   */
  onBlocksAsked: () => void = () => {};
  /** Answers when the library asks for blocks or their hashes. */
  blocks: DaemonPost;
  /** The hashes of payments that wait for a block, as far as the wallet has them already. */
  knownWaiting: () => readonly string[] = () => [];
  #showsWaiting = false;
  /** What the daemon told of itself last, the time among it. */
  #info = timeOfNoDaemon();
  /** The hash of the chain's last block, as of the last `daemonHeight`. Empty when the daemon doesn't tell. */
  topBlock = '';
  #isReading = false;
  /** Why the daemon did not answer. Of the library's own errors none says that it was the network. */
  failure: unknown = null;

  /** There is one in a thread. */
  constructor(post: DaemonPost) {
    this.#post = async (path, body) => {
      try {
        return await post(path, body);
      } catch (error) {
        this.failure = error;
        throw error;
      }
    };
    this.blocks = this.#post;
    HttpClient.request = (request: LibraryRequest) =>
      this.#isReading && `${request.body}`.includes(aboutDaemon)
        ? atOnce(answerWith(this.#info))
        : this.#answer(request);
  }

  /**
   * For what the library does without its daemon. With a coin that is locked until some date it asks for the time there:
   * it fails when nobody answers, and in some places breaks when the answer takes time.
   */
  async reading<T>(read: () => Promise<T>): Promise<T> {
    this.#isReading = true;
    try {
      return await read();
    } finally {
      this.#isReading = false;
    }
  }

  /**
   * Only in here does the library see new payments that wait for a block, and it has to read all blocks there. One that
   * spends a coin which it has not found yet would count as nothing of the wallet's, and it never looks at that again.
   */
  async showingWaiting<T>(read: () => Promise<T>): Promise<T> {
    this.#showsWaiting = true;
    try {
      return await read();
    } finally {
      this.#showsWaiting = false;
    }
  }

  /** How many blocks the daemon has. The library would tell what it heard half a minute ago. */
  async daemonHeight(): Promise<number> {
    const question = JSON.stringify({ jsonrpc: '2.0', id: '0', method: aboutDaemon });
    const { body } = await this.#post('/json_rpc', new TextEncoder().encode(question));
    this.#info = new TextDecoder().decode(body);
    const { height, top_block_hash: topBlock } = JSON.parse(this.#info).result;
    this.topBlock = topBlock ?? '';
    return height;
  }

  async #answer({ uri, body }: LibraryRequest) {
    if (!URL.canParse(uri)) {
      return answerWith(timeOfNoDaemon());
    }
    const { pathname } = new URL(uri);
    if (pathname === paymentPath) {
      return answerWith(taken);
    }
    if (typeof body !== 'string') {
      const answer = await this.#answerInBytes(pathname, body);
      return answerWith(answer.body, answer.status);
    }
    const answer = await this.#post(pathname, new TextEncoder().encode(body));
    const text = new TextDecoder().decode(answer.body);
    if (body.includes(lastBlocks) && text.includes('"error"')) {
      const own = await this.#post(pathname, await this.#withinChain(body));
      return answerWith(new TextDecoder().decode(own.body), own.status);
    }
    if (body.includes(aboutDaemon) && answer.status === 200) {
      this.#info = text;
    }
    return answerWith(text, answer.status);
  }

  /**
   * Before a payment the library looks at the last blocks that the wallet has, to see how full they are. A daemon that
   * lacks some refuses, which the library takes for no connection. The daemon's own last blocks do as well.
   */
  async #withinChain(body: string): Promise<Uint8Array> {
    const question = JSON.parse(body);
    const { end_height: end, start_height: start } = question.params;
    const lead = Math.max(0, end + 1 - (await this.daemonHeight()));
    const heights = { start_height: start - lead, end_height: end - lead };
    return new TextEncoder().encode(
      JSON.stringify({ ...question, params: { ...question.params, ...heights } }),
    );
  }

  async #answerInBytes(path: string, request: Uint8Array): Promise<DaemonAnswer> {
    if (path === poolPath && !this.#showsWaiting) {
      return { status: 200, body: poolOf(this.knownWaiting().map((hash) => Buffer.from(hash, 'hex'))) };
    }
    if (path !== blocksPath) {
      return path === hashesPath ? this.blocks(path, request) : this.#post(path, request);
    }
    const wanted = wantedPlaceIn(request);
    if (request[wanted] === onlyPool) {
      return this.#showsWaiting ? this.#post(path, request) : { status: 200, body: nothingNew };
    }
    this.onBlocksAsked();
    // The library may use its memory anew before that is sent.
    const asked = Uint8Array.from(request);
    if (!this.#showsWaiting && asked[wanted] === withPool) {
      asked[wanted] = 0;
    }
    return this.blocks(path, asked);
  }
}

/** Where a request says whether it wants the payments that wait for a block. Newer daemons tell them with their blocks. */
function wantedPlaceIn(request: Uint8Array): number {
  let place = -1;
  const reader = new MessageReader(request);
  reader.section((name) => {
    place = name === 'requested_info' ? reader.at : place;
    return false;
  });
  return place;
}

const answerWith = (body: string | Uint8Array, statusCode = 200) => ({
  statusCode,
  statusText: '',
  headers: {},
  body,
});

/** The library goes on in the same moment, as no real promise would let it. */
function atOnce<T>(answer: T) {
  const promise = Promise.resolve(answer);
  Reflect.set(promise, 'then', (take: (answer: T) => void) => {
    take(answer);
    return Promise.resolve();
  });
  return promise;
}

/**
 * A wallet with a coin that is locked until some date can't be opened without the time, and its daemon is known only
 * afterwards.
 */
function timeOfNoDaemon(): string {
  const result = { status: 'OK', adjusted_time: Math.trunc(Date.now() / 1000) };
  return JSON.stringify({ jsonrpc: '2.0', id: '0', result });
}
