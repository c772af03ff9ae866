import { expect, test } from 'vitest';
import { repeatDuressKills } from './kills/repeat_duress_kills';
import { repeatKills } from './kills/repeat_kills';

/** Twenty starts of the app take their time on a busy machine. */
const longestMs = 400_000;

// `npm run kills -- 300` does the same as often as it is told.
test(
  'ten kills at random moments lose no acknowledged write, and leave nothing in part',
  async () => {
    expect(await repeatKills(10)).toEqual([]);
  },
  longestMs,
);

test(
  'ten kills while the duress mode changes touch no real wallet, and leave nothing that nobody owns',
  async () => {
    expect(await repeatDuressKills(10)).toEqual([]);
  },
  longestMs,
);
