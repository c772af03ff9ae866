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

/** Of a frame that says something `everyMs`, as much at once as anybody takes. */
function talkingSession(everyMs: number, messages: readonly unknown[]): DevToolsSession {
  const values = { origin: 'https://shop.test', isMainFrame: true };
  return {
    async call(_: string, { functionDeclaration = '' }: DevToolsValues = {}) {
      const isAsked = String(functionDeclaration).includes('next()');
      await new Promise<void>((done) =>
        isAsked && everyMs > 0 ? setTimeout(done, everyMs) : setImmediate(done),
      );
      return { executionContextId: 1, result: { objectId: 'world', value: isAsked ? messages : values } };
    },
  } as unknown as DevToolsSession;
}

test.each([
  ['stays', 400],
  ['leads itself on all the time', 50],
])(
  'of a page that never stops talking and %s the app hears no more than it can answer beside all else',
  async (_, stayMs) => {
    const session = talkingSession(0, Array(16).fill(['call', 1]));
    let heard = 0;
    const frames = new PageFrames(
      () => {
        heard += 1;
      },
      () => {},
    );
    const begin = () => {
      frames.forgetAll();
      for (const id of ['main', 'advertisement']) {
        void frames.follow(session, id);
      }
    };
    begin();
    await expect.poll(() => heard).toBeGreaterThanOrEqual(500);
    const before = heard;
    for (let time = 0; time < 400; time += stayMs) {
      await new Promise((done) => setTimeout(done, stayMs));
      begin();
    }
    expect(heard - before).toBeLessThan(600);
    frames.forgetAll();
  },
);

test('an advertisement that never stops talking, in many frames, holds up nothing that the page around it says', async () => {
  let heard = 0;
  const frames = new PageFrames(
    (_, __, [kind]) => {
      heard += kind === 'focus' ? 1 : 0;
    },
    () => {},
  );
  void frames.follow(talkingSession(10, [['focus', true]]), 'main');
  const advertisement = talkingSession(0, Array(16).fill(['call', 1]));
  for (let index = 0; index < 99; index += 1) {
    void frames.follow(advertisement, `${index}`);
  }
  await new Promise((done) => setTimeout(done, 500));
  const before = heard;
  await new Promise((done) => setTimeout(done, 1_500));
  expect(heard - before).toBeGreaterThanOrEqual(4);
  frames.forgetAll();
});
