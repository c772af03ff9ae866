import { expect, test } from 'vitest';
import { letPageDraw } from './let_page_draw';

test('whatever waits has its turn after a long stretch of work', async () => {
  let turns = 0;
  for (const turn of [1, 2]) {
    // Not a timer: whether one is due already, Node decides by a clock that it reads now and then.
    setImmediate(() => {
      turns += 1;
    });
    const end = performance.now() + 20;
    while (performance.now() < end);
    await letPageDraw();
    expect(turns).toBe(turn);
  }
});
