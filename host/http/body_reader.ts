import { pipeline } from 'node:stream';
import { createGunzip, type Gunzip } from 'node:zlib';
import { HttpFailure, type HttpHeaders } from '#/platform/http/http_client';
import type { WireResponse } from './http_exchange';

/** The body of an answer, unpacked when the server packed it. Every error is an `HttpFailure`. */
export class BodyReader {
  /** They speak of what `next` gives, not of what came over the wire. */
  readonly headers: HttpHeaders;
  readonly #unpacker: Gunzip | null;
  readonly #chunks: AsyncIterator<Uint8Array>;

  constructor({ headers, body }: WireResponse) {
    const packed = /^(x-)?gzip$/i.test(String(headers['content-encoding']));
    this.headers = Object.fromEntries(
      Object.entries(headers)
        .filter(([name]) => !(packed && (name === 'content-encoding' || name === 'content-length')))
        .map(([name, value]) => [name, [value].flat().join(', ')]),
    );
    this.#unpacker = packed ? createGunzip() : null;
    // An error of either end reaches the reader.
    const readable = this.#unpacker ? pipeline(body, this.#unpacker, () => {}) : body;
    this.#chunks = readable[Symbol.asyncIterator]();
  }

  async next(): Promise<Uint8Array | null> {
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
    }
  }

  async all(limit: number): Promise<Uint8Array> {
    const chunks: Uint8Array[] = [];
    let size = 0;
    for (let chunk = await this.next(); chunk; chunk = await this.next()) {
      size += chunk.length;
      if (size > limit) {
        throw new HttpFailure('other', `the answer is larger than ${limit} bytes`);
      }
      chunks.push(chunk);
    }
    return Buffer.concat(chunks, size);
  }
}
