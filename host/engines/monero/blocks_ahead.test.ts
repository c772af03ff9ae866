import { beforeEach, expect, test } from 'vitest';
import { BlocksAhead } from './blocks_ahead';
import { blocksPath } from './daemon_paths';

const perAnswer = 3;

/** The hash of each block. */
let chain: string[];
/** The heights from which the daemon was asked for blocks. */
let asked: number[];
/** The daemon is busy once when it is asked for blocks from here on. */
let busyAt: number | null;
let ahead: BlocksAhead;

beforeEach(() => {
  chain = Array.from({ length: 8 }, (_, height) => hashOf(height));
  asked = [];
  busyAt = null;
  ahead = new BlocksAhead(async (path, body) => {
    const answer = path === blocksPath ? answerTo(Buffer.from(body)) : headerFor(`${Buffer.from(body)}`);
    return { status: 200, body: answer };
  });
});

const hashOf = (height: number, branch = 0) => Buffer.alloc(32, 16 * branch + height).toString('hex');

const text = (name: string) => Buffer.from([name.length, ...Buffer.from(name)]);
function number(name: string, value: number): Buffer {
  const bytes = Buffer.alloc(8);
  bytes.writeBigUInt64LE(BigInt(value));
  return Buffer.concat([text(name), Buffer.from([5]), bytes]);
}

function requestAfter(newest: string): Uint8Array {
  const ids = [text('block_ids'), Buffer.from([10, 32 * 4]), Buffer.from(newest, 'hex')];
  return Buffer.concat([...ids, number('start_height', 0)]);
}

function answerTo(request: Buffer): Uint8Array {
  const newest = request.toString('hex', 12, 44);
  const start = Number(request.readBigUInt64LE(request.length - 8)) || chain.indexOf(newest);
  asked.push(start);
  if (start === busyAt) {
    busyAt = null;
    return text('BUSY');
  }
  const count = Math.min(perAnswer, chain.length - start);
  const blocks = [text('blocks'), Buffer.from([0x8c, count * 4])];
  return Buffer.concat([...blocks, number('current_height', chain.length), number('start_height', start)]);
}

function headerFor(question: string): Uint8Array {
  const { height } = JSON.parse(question).params;
  return Buffer.from(JSON.stringify({ result: { block_header: { hash: chain[height] } } }));
}

/** Where the answer to a library that has this block begins. */
async function read(newest: string): Promise<number> {
  const { body } = await ahead.read(requestAfter(newest));
  // The library works now, and meanwhile the next blocks arrive.
  await new Promise((resolve) => setTimeout(resolve));
  return Number(Buffer.from(body).readBigUInt64LE(body.length - 8));
}

test('while the library works on blocks, the next ones are asked for', async () => {
  expect(await read(hashOf(0))).toBe(0);
  expect(asked).toEqual([0, 2]);
  expect(await read(hashOf(2))).toBe(2);
  expect(await read(hashOf(4))).toBe(4);
  expect(await read(hashOf(6))).toBe(6);
  expect(asked).toEqual([0, 2, 4, 6]);
});

test('a scan that was cut short goes on with the blocks that are there', async () => {
  await read(hashOf(0));
  await read(hashOf(2));
  expect(await read(hashOf(2))).toBe(2);
  expect(asked).toEqual([0, 2, 4]);
});

test('after a replaced block the daemon is asked anew', async () => {
  await read(hashOf(0));
  chain = chain.map((_, height) => hashOf(height, height < 2 ? 0 : 1));
  expect(await read(hashOf(1))).toBe(1);
  expect(asked).toEqual([0, 2, 1, 3]);
});

test('a daemon that was busy meanwhile is asked once more', async () => {
  busyAt = 2;
  await read(hashOf(0));
  expect(await read(hashOf(2))).toBe(2);
  expect(asked).toEqual([0, 2, 2, 4]);
});

test('blocks that the library does not take are not given for ever', async () => {
  await read(hashOf(0));
  const [kept] = asked.slice(-1);
  const newest = hashOf(2);
  await read(newest);
  await read(newest);
  asked = [];
  await read(newest);
  expect(asked).toEqual([kept]);
});
