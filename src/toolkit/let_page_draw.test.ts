import { expect, test } from 'vitest';
import { letPageDraw } from './let_page_draw';

test('whatever waits has its turn after a long stretch of work', async () => {
  // Not a timer: whether one is due already, Node decides by a clock that it reads now and then.
  const { port1, port2 } = new MessageChannel();
  let turns = 0;
  port1.onmessage = () => {
    turns += 1;
  };
  for (const turn of [1, 2]) {
    port2.postMessage(null);
    const end = performance.now() + 20;
    while (performance.now() < end);
    await letPageDraw();
    expect(turns).toBe(turn);
  }
  port1.close();
});
