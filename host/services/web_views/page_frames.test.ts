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

test('of a page that never stops talking the app hears no more than it can answer beside all else', async () => {
  const values = { origin: 'https://shop.test', isMainFrame: true };
  const session = {
    async call(_: string, { functionDeclaration = '' }: DevToolsValues = {}) {
      await new Promise(setImmediate);
      const value = String(functionDeclaration).includes('next()') ? Array(16).fill(['call', 1]) : values;
      return { executionContextId: 1, result: { objectId: 'world', value } };
    },
  } as unknown as DevToolsSession;
  let heard = 0;
  const frames = new PageFrames(
    () => {
      heard += 1;
    },
    () => {},
  );
  for (const id of ['main', 'advertisement']) {
    void frames.follow(session, id);
  }
  await expect.poll(() => heard).toBeGreaterThanOrEqual(500);
  const before = heard;
  await new Promise((done) => setTimeout(done, 400));
  expect(heard - before).toBeLessThan(300);
  frames.forgetAll();
});
