/*
 * Follows four pieces of work through two lanes, each held open by a promise that the test settles
 * by hand.
 */
import { expect, test, vi } from 'vitest';
import { Lanes } from './lanes';

test('two at once, the others in their order, also after a failure', async () => {
  const lanes = new Lanes(2);
  const begun: number[] = [];
  const works: PromiseWithResolvers<void>[] = [];
  const answers = [0, 1, 2, 3].map((place) =>
    lanes.take(() => {
      begun.push(place);
      const work = Promise.withResolvers<void>();
      works.push(work);
      return work.promise;
    }),
  );
  // With a free lane, work begins before `take` returns.
  expect(begun).toEqual([0, 1]);
  works[1]?.reject(new Error('lost'));
  await expect(answers[1]).rejects.toThrow('lost');
  // The failed work hands its lane to the longest waiting one.
  await vi.waitFor(() => expect(begun).toEqual([0, 1, 2]));
  works[0]?.resolve();
  works[2]?.resolve();
  await vi.waitFor(() => expect(begun).toEqual([0, 1, 2, 3]));
  works[3]?.resolve();
  await Promise.all([answers[0], answers[2], answers[3]]);
  // With nobody waiting, finished work gives its lane back.
  expect(await lanes.take(async () => 'free again')).toBe('free again');
});
