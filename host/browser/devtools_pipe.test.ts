import { PassThrough } from 'node:stream';
import { expect, test } from 'vitest';
import { DevToolsPipe } from './devtools_pipe';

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
