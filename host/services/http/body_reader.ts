import type { IncomingMessage } from 'node:http';
import { pipeline } from 'node:stream';
import { createGunzip, type Gunzip } from 'node:zlib';
import { HttpFailure, type HttpHeaders } from '#/platform/http/http_client';
import { TimeLimit } from '../network/time_limit';

/** The body of an answer, unpacked when the server packed it. Every error is an `HttpFailure`. */
export class BodyReader {
  /** They speak of what `next` gives, not of what came over the wire. */
  readonly headers: HttpHeaders;
  readonly #response: IncomingMessage;
  readonly #receiveTimeout: number | null;
  readonly #limit = new TimeLimit();
  readonly #unpacker: Gunzip | null;
  readonly #chunks: AsyncIterator<Uint8Array>;

  constructor(response: IncomingMessage, receiveTimeout: number | null) {
    this.#response = response;
    this.#receiveTimeout = receiveTimeout;
    const packed = /^(x-)?gzip$/i.test(response.headers['content-encoding'] ?? '');
    this.headers = Object.fromEntries(
      Object.entries(response.headersDistinct)
        .filter(([name]) => !(packed && (name === 'content-encoding' || name === 'content-length')))
        .map(([name, values = []]) => [name, values.join(', ')]),
    );
    this.#unpacker = packed ? createGunzip() : null;
    // An error of either end reaches the reader.
    const readable = this.#unpacker ? pipeline(response, this.#unpacker, () => {}) : response;
    this.#chunks = readable[Symbol.asyncIterator]();
  }

  /** The time limit runs only while somebody waits, so that the reader's own pause costs the server no time. */
  async next(): Promise<Uint8Array | null> {
    this.#limit.start(this.#receiveTimeout, () =>
      this.#response.destroy(
        new HttpFailure('receiveTimeout', `no further bytes within ${this.#receiveTimeout} ms`),
      ),
    );
    try {
      const { done, value } = await this.#chunks.next();
      return done ? null : value;
    } catch (error) {
      const { code, message } = error as NodeJS.ErrnoException;
      if (code === 'Z_BUF_ERROR' && this.#unpacker?.bytesWritten === 0) {
        // An answer without a body may be called packed all the same.
        return null;
      }
      throw error instanceof HttpFailure ? error : new HttpFailure('other', message);
    } finally {
      this.#limit.stop();
    }
  }

  /** Takes so many bytes at most, and so many milliseconds, however small the pieces are in which they come. */
  async all(limit: number, longestMs: number | null = null): Promise<Uint8Array> {
    const chunks: Uint8Array[] = [];
    let size = 0;
    const whole = new TimeLimit();
    whole.start(longestMs, () =>
      this.#response.destroy(new HttpFailure('receiveTimeout', `no whole answer within ${longestMs} ms`)),
    );
    try {
      for (let chunk = await this.next(); chunk; chunk = await this.next()) {
        size += chunk.length;
        if (size > limit) {
          throw tooLarge(limit);
        }
        chunks.push(chunk);
      }
    } finally {
      whole.stop();
    }
    return Buffer.concat(chunks, size);
  }
}

export const tooLarge = (limit: number) =>
  new HttpFailure('other', `the answer is larger than ${limit} bytes`);
