import { PassThrough } from 'node:stream';
import { expect, test } from 'vitest';
import { DevToolsPipe, type DevToolsSession } from './devtools_pipe';

test('messages come whole, however they are cut, and a long one costs no more than its length', async () => {
  const answers = new PassThrough();
  const pipe = new DevToolsPipe(new PassThrough(), answers);
  const told: unknown[] = [];
  pipe.on('said', ({ text }) => told.push(text.length));
  const say = (length: number) =>
    `${JSON.stringify({ method: 'said', params: { text: 'a'.repeat(length) } })}\0`;
  const text = say(1) + say(2) + say(32_000_000) + say(3);

  const start = performance.now();
  for (let place = 0; place < text.length; place += 16_384) {
    answers.write(text.slice(place, place + 16_384));
  }
  await expect.poll(() => told, { timeout: 20_000 }).toEqual([1, 2, 32_000_000, 3]);
  // Searched anew with each piece, it would take many seconds, and all else of the host with it.
  expect(performance.now() - start).toBeLessThan(2_000);
}, 30_000);

test('who says more than anybody reads is named, and nobody else misses a word', async () => {
  const answers = new PassThrough();
  const pipe = new DevToolsPipe(new PassThrough(), answers);
  const told: string[] = [];
  for (const id of ['A1', 'B2']) {
    const session = pipe.session(id);
    session.on('flood', () => told.push(`${id} floods`));
    session.on('said', ({ text }) => told.push(`${id} said ${text.length}`));
  }
  const say = (sessionId: string, length: number) =>
    answers.write(`${JSON.stringify({ method: 'said', params: { text: 'a'.repeat(length) }, sessionId })}\0`);
  const question = pipe.call('ask');
  answers.write(`${JSON.stringify({ id: 1, result: { text: 'a'.repeat(70_000_000) }, sessionId: 'A1' })}\0`);
  say('B2', 1);
  await expect(question).rejects.toThrow('more than anybody asked for');
  // In pieces it takes as long to read.
  for (let round = 0; round < 3; round += 1) {
    say('A1', 30_000_000);
    say('B2', 1_000_000);
  }
  say('B2', 2);
  await expect.poll(() => told.length).toBe(9);
  expect(told).toEqual([
    'A1 floods',
    'B2 said 1',
    'A1 said 30000000',
    'B2 said 1000000',
    'A1 said 30000000',
    'B2 said 1000000',
    'A1 floods',
    'B2 said 1000000',
    'B2 said 2',
  ]);
}, 30_000);

test('frames within frames end with their page, though the browser names only the page', async () => {
  const answers = new PassThrough();
  const pipe = new DevToolsPipe(new PassThrough(), answers);
  const ended: string[] = [];
  const open = (id: string, around?: DevToolsSession) =>
    pipe.session(id, around).once('end', () => ended.push(id));
  const page = open('page');
  open('inner', open('frame', page));
  open('another page');
  answers.write(
    `${JSON.stringify({ method: 'Target.detachedFromTarget', params: { sessionId: 'page' } })}\0`,
  );
  await expect.poll(() => ended).toEqual(['page', 'frame', 'inner']);
});
