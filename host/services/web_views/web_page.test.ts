import { EventEmitter } from 'node:events';
import { expect, test } from 'vitest';
import type { GivenFiles } from './given_files';
import type { WebBrowser } from './web_browser';
import { WebPage } from './web_page';

const newSession = () => Object.assign(new EventEmitter(), { call: async () => ({}) });

test('a page with frames of ever more sites ends before the computer has no memory left', async () => {
  const session = newSession();
  const frames: EventEmitter[] = [];
  const closed: string[] = [];
  const browser = {
    newPage: async () => ({ id: 'page', session }),
    session: () => frames[frames.push(newSession()) - 1],
    closePage: async (id: string) => closed.push(id),
  };
  await WebPage.open('https://shop.test/', {
    browser: browser as unknown as WebBrowser,
    scripts: [],
    files: {} as GivenFiles,
    tell: () => {},
    hasCamera: false,
    onWindow: null,
  });
  const add = () =>
    session.emit('Target.attachedToTarget', { sessionId: 'frame', targetInfo: { type: 'iframe' } });

  for (let count = 0; count < 500; count += 1) {
    frames[count - 200]?.emit('end');
    add();
  }
  expect(closed).toEqual([]);
  add();
  expect(closed).toEqual(['page']);
});
