import { EventEmitter } from 'node:events';
import { expect, test, vi } from 'vitest';
import { startBrowser } from '../../browser/browser';
import { WebBrowser } from './web_browser';

vi.mock(import('../../browser/browser'), async (original) => ({
  ...(await original()),
  startBrowser: vi.fn(),
}));

test('pages that nobody has asked for are closed, also while others open', async () => {
  const closed: unknown[] = [];
  let wanted = 0;
  const attach = (targetId: string, openerId?: string) =>
    devTools.emit('Target.attachedToTarget', { sessionId: targetId, targetInfo: { targetId, openerId } });
  const devTools = Object.assign(new EventEmitter(), {
    session: () => new EventEmitter(),
    async call(method: string, params?: { readonly targetId?: string }) {
      if (method === 'Target.createTarget') {
        attach('stray');
        wanted += 1;
        const targetId = `wanted ${wanted}`;
        attach(targetId);
        return { targetId };
      }
      if (method === 'Target.closeTarget') {
        closed.push(params?.targetId);
      }
      return { userAgent: 'Browser/1' };
    },
  });
  vi.mocked(startBrowser).mockReturnValue({ devTools } as unknown as ReturnType<typeof startBrowser>);
  const options = { programs: ['browser'], flags: [], folder: '', scale: 1, ownPort: null };
  const browser = await WebBrowser.start({ ...options, userAgents: new Map() });

  const opened: string[] = [];
  const open = () => browser?.newPage(({ id }) => opened.push(id));
  await Promise.all([open(), open()]);
  expect(closed).toEqual(['stray']);
  attach('window', 'wanted 2');
  attach('another stray');
  expect([opened, closed]).toEqual([['window'], ['stray', 'another stray']]);
});
