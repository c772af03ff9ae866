import { blocksPath } from './daemon_paths';
import type { DaemonAnswer, DaemonPost } from './daemon_post';

interface KeptAnswer {
  readonly answer: Promise<DaemonAnswer>;
  /** One that does not fit would be asked for again and again. */
  usesLeft: number;
}

/** The blocks that come next, and those before them: a scan that was cut short asks for them once more. */
const keptAnswers = 2;

/**
 * The library can't listen while it works on blocks, so the next ones are asked for meanwhile. Else a scan takes as long
 * as its downloads and its work together.
 */
export class BlocksAhead {
  readonly #ask: DaemonPost;
  /** By the hash of the block that each begins with, the newest that the library has when it asks. */
  readonly #kept = new Map<string, KeptAnswer>();
  #looking: Promise<void> = Promise.resolve();

  constructor(ask: DaemonPost) {
    this.#ask = ask;
  }

  /** Answers the library's request for blocks. */
  async read(request: Uint8Array): Promise<DaemonAnswer> {
    await this.#looking;
    const newest = newestBlockIn(request);
    if (newest === null) {
      return this.#ask(blocksPath, request);
    }
    let answer = await this.#take(newest);
    if (!answer) {
      answer = await this.#ask(blocksPath, request);
      this.#keep(newest, { answer: Promise.resolve(answer), usesLeft: 1 });
    }
    // Where that fails the library has to wait for its blocks.
    this.#looking = this.#readOn(request, answer.body).catch(() => {});
    return answer;
  }

  async #take(newest: string): Promise<DaemonAnswer | null> {
    const kept = this.#kept.get(newest);
    if (!kept) {
      return null;
    }
    kept.usesLeft -= 1;
    if (kept.usesLeft === 0) {
      this.#kept.delete(newest);
    }
    const answer = await kept.answer.catch(() => null);
    // A daemon that was busy says so in an answer too.
    return answer && bufferOf(answer.body).includes(blocks) ? answer : null;
  }

  async #readOn(request: Uint8Array, answer: Uint8Array): Promise<void> {
    const last = lastBlockBeforeMore(answer);
    if (last === null) {
      this.#kept.clear();
      return;
    }
    const question = {
      jsonrpc: '2.0',
      id: '0',
      method: 'get_block_header_by_height',
      params: { height: last },
    };
    const { body } = await this.#ask('/json_rpc', new TextEncoder().encode(JSON.stringify(question)));
    const { hash } = JSON.parse(new TextDecoder().decode(body)).result.block_header;
    if (!this.#kept.has(hash)) {
      const next = this.#ask(blocksPath, requestFrom(request, last));
      next.catch(() => {});
      this.#keep(hash, { answer: next, usesLeft: 2 });
    }
  }

  #keep(newest: string, answer: KeptAnswer): void {
    this.#kept.set(newest, answer);
    for (const key of [...this.#kept.keys()].slice(0, -keptAnswers)) {
      this.#kept.delete(key);
    }
  }
}

/** In these messages a member is its name behind the name's length, a kind, and the value. */
function member(name: string, kind: number): Buffer {
  return Buffer.concat([Buffer.from([name.length]), Buffer.from(name), Buffer.from([kind])]);
}
const blockIds = member('block_ids', 0x0a);
const blocks = member('blocks', 0x8c);
const startHeight = member('start_height', 0x05);
const currentHeight = member('current_height', 0x05);

/** The request begins its list of known blocks with the newest. */
function newestBlockIn(request: Uint8Array): string | null {
  const bytes = bufferOf(request);
  const start = bytes.indexOf(blockIds);
  if (start < 0) {
    return null;
  }
  const { end } = readSize(bytes, start + blockIds.length);
  return bytes.toString('hex', end, end + 32);
}

/** The same request, but for the blocks from this height on. */
function requestFrom(request: Uint8Array, height: number): Uint8Array {
  const bytes = Buffer.from(request);
  bytes.writeBigUInt64LE(BigInt(height), bytes.lastIndexOf(startHeight) + startHeight.length);
  return bytes;
}

/** The height of the last block in an answer. Null when the daemon has no more. */
function lastBlockBeforeMore(answer: Uint8Array): number | null {
  const bytes = bufferOf(answer);
  const start = bytes.indexOf(blocks);
  if (start < 0) {
    return null;
  }
  const heightOf = (name: Buffer) => Number(bytes.readBigUInt64LE(bytes.lastIndexOf(name) + name.length));
  const last = heightOf(startHeight) + readSize(bytes, start + blocks.length).size - 1;
  return last + 1 < heightOf(currentHeight) ? last : null;
}

/** A size takes 1, 2, 4 or 8 bytes, as its lowest two bits say. */
function readSize(bytes: Buffer, start: number): { size: number; end: number } {
  const length = 1 << ((bytes[start] ?? 0) & 3);
  return { size: Math.floor(bytes.readUIntLE(start, Math.min(length, 6)) / 4), end: start + length };
}

function bufferOf({ buffer, byteOffset, byteLength }: Uint8Array): Buffer {
  return Buffer.from(buffer, byteOffset, byteLength);
}
