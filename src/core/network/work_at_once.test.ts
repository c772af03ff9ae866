/*
 * Tests `workAtOnce` with a pretend server that refuses work above its capacity and records what
 * it finished and how much ran at once.
 */
import { expect, test } from 'vitest';
import { workAtOnce } from './work_at_once';

const items = Array.from({ length: 20 }, (_, item) => item);

/** A server that takes so many requests at once. */
function serverFor(capacity: number) {
  const done: number[] = [];
  let underWay = 0;
  let highest = 0;
  const work = async (item: number) => {
    underWay += 1;
    highest = Math.max(highest, underWay);
    // Decided on arrival, before the wait, so work that leaves in the meantime doesn't save it.
    const isTooMuch = underWay > capacity;
    await new Promise((resolve) => setTimeout(resolve, 1));
    underWay -= 1;
    if (isTooMuch) {
      throw new RangeError('too much');
    }
    done.push(item);
  };
  return { done, work, highest: () => highest };
}

const limits = { most: 5, isTooMuch: (error: unknown) => error instanceof RangeError };

test.each([9, 3, 1])('all is done once at a server that takes %i at once', async (capacity) => {
  const server = serverFor(capacity);
  await workAtOnce(items, server.work, limits);
  // Sorted because refused items are done later than their neighbours; an item done twice would
  // still show.
  expect(server.done.toSorted((a, b) => a - b)).toEqual(items);
  expect(server.highest()).toBe(5);
});

// With a capacity of 0 even a lone piece is too much, so the error has to come out.
test.each([1, 20])('of %i items none is left undone in silence', async (count) => {
  const server = serverFor(0);
  await expect(workAtOnce(items.slice(0, count), server.work, limits)).rejects.toThrow('too much');
});

test('another error ends it, and nothing new begins', async () => {
  const begun: number[] = [];
  const work = async (item: number) => {
    begun.push(item);
    await null;
    throw new Error('no answer');
  };
  await expect(workAtOnce(items, work, limits)).rejects.toThrow('no answer');
  // Five begin before the first failure, which then empties the queue.
  expect(begun).toHaveLength(5);
});
