import { expect, test } from 'vitest';
import { WaysBack } from './ways_back';

/**
 * What happens, each letter a page that comes: "!" is a touch on the one that is there, "<" the way back, "+" comes with the
 * one before it, unseen in between.
 */
test.each([
  ['after touches each page is there again', 'a!b!c<<', 'a'],
  ['one that only leads on is left out', 'a!bc<', 'a'],
  ['so are all that a page adds by itself', 'a!b!cde<', 'b'],
  ['also when they come at once', 'a!b!c+d+e<', 'b'],
  ['one that adds to itself whenever people come back holds them once', 'a!b!c<d<', 'a'],
  ['however fast it does', 'a!b!c<+d<', 'a'],
  ['who has stopped on the way back and goes on finds the same page again', 'a!b!c<.!d<', 'c'],
  ['who has stopped on the way back and goes back again leaves out nothing', 'a!b!c!<.<', 'b'],
  ['nothing leads back from the first page that was touched', 'ab!c<<', 'b'],
  ['who comes back to a list and opens the next one finds the list again', 'a!b<!c<', 'a'],
])('%s', (_, story, expected) => {
  const ways = new WaysBack();
  let entries: { readonly id: number; readonly name: string }[] = [];
  let index = -1;
  let lastId = 0;
  const add = (name: string) => {
    lastId += 1;
    entries = [...entries.slice(0, index + 1), { id: lastId, name }];
    index += 1;
  };
  for (const [place, step] of [...story].entries()) {
    const next = story[place + 1];
    if (step === '!') {
      ways.noteTouch();
    } else if (step === '<') {
      ways.noteTouch();
      const entry = ways.find(entries, index);
      if (entry) {
        ways.take(entry);
        ways.follow(entries, entries.indexOf(entry)); // The browser names it before it comes.
        if (next !== '.') {
          index = entries.indexOf(entry);
          ways.arrive();
        }
      }
    } else if (/\w/.test(step)) {
      add(step);
    }
    if (next !== '+' && step !== '+') {
      ways.follow(entries, index);
    }
  }
  expect(entries[index]?.name).toBe(expected);
});
