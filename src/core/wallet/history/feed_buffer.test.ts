import { expect, test } from 'vitest';
import { FeedBuffer } from './feed_buffer';

const at = (timestampMs: number) => ({ timestampMs });

/** The newest first, then where it reads on. */
function read(...heads: readonly (readonly [times: readonly number[], fingerprint: string | null])[]) {
  const feed = new FeedBuffer<{ readonly timestampMs: number }>({
    keyOf: ({ timestampMs }) => `${timestampMs}`,
    compare: (a, b) => b.timestampMs - a.timestampMs,
  });
  for (const [times, fingerprint] of heads) {
    feed.applyHead({ records: times.map(at), fingerprint });
  }
  return [feed.records.map(({ timestampMs }) => timestampMs), feed.cursor];
}

test.each([
  [
    'touches what is there adds to it',
    [
      [[3, 2], 'two'],
      [[4, 3], 'three'],
    ],
    [[4, 3, 2], 'two'],
  ],
  [
    'is empty is a mistake',
    [
      [[3, 2], 'two'],
      [[], null],
    ],
    [[3, 2], 'two'],
  ],
  [
    'leaves a gap begins it anew',
    [
      [[3, 2], 'two'],
      [[9, 8], 'eight'],
    ],
    [[9, 8], 'eight'],
  ],
  [
    'lacks one whose block was undone begins it anew',
    [
      [[4, 3, 2], 'two'],
      [[5, 3, 1], 'one'],
    ],
    [[5, 3, 1], 'one'],
  ],
  [
    'lacks the newest begins it anew',
    [
      [[4, 3, 2], 'two'],
      [[3, 2, 1], 'one'],
    ],
    [[3, 2, 1], 'one'],
  ],
  [
    'is the only one has all there is',
    [
      [[4, 3], null],
      [[5, 4], null],
    ],
    [[5, 4], null],
  ],
] as const)('a newest page that %s', (_, heads, state) => {
  expect(read(...heads)).toEqual(state);
});
