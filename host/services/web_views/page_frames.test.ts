import { expect, test } from 'vitest';
import type { DevToolsSession, DevToolsValues } from '../../browser/devtools_pipe';
import { PageFrames } from './page_frames';

test('what a page says in leaving is heard by nobody', async () => {
  const lastWords = Promise.withResolvers<DevToolsValues>();
  const answers: Promise<DevToolsValues>[] = [
    Promise.resolve({ executionContextId: 1 }),
    Promise.resolve({ result: { objectId: 'world' } }),
    Promise.resolve({ result: { value: { origin: 'https://shop.test', isMainFrame: true } } }),
    Promise.resolve({ result: { value: [['call', 1]] } }),
    lastWords.promise,
  ];
  const session = {
    call: () => answers.shift() ?? new Promise(() => {}),
  } as unknown as DevToolsSession;
  const told: unknown[] = [];
  const frames = new PageFrames(
    (_frame, _document, message) => told.push(message),
    ({ number }) => told.push(`${number} ended`),
  );
  void frames.follow(session, 'main');
  await expect.poll(() => told).toEqual([['call', 1]]);

  // The browser tells both at the same moment.
  lastWords.resolve({ result: { value: [['call', 2]] } });
  frames.forget('main');
  await new Promise((done) => setTimeout(done));
  expect(told).toEqual([['call', 1], '1 ended']);
});
