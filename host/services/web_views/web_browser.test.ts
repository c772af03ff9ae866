import { EventEmitter } from 'node:events';
import type { StatsFs } from 'node:fs';
import { mkdir, mkdtemp, readdir, rm, statfs, truncate, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, test, vi } from 'vitest';
import { startBrowser } from '../../browser/browser';
import { WebBrowser } from './web_browser';

vi.mock(import('../../browser/browser'), async (original) => ({
  ...(await original()),
  startBrowser: vi.fn(),
}));
vi.mock('node:fs/promises', async (original) => {
  const files = await original<typeof import('node:fs/promises')>();
  return { ...files, statfs: vi.fn(files.statfs) };
});

const options = { programs: ['browser'], flags: [], folder: '', scale: 1, ownPort: null, sessionCookies: [] };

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
  const browser = await WebBrowser.start({ ...options, userAgents: new Map() });

  const opened: string[] = [];
  const open = () => browser?.newPage(({ id }) => opened.push(id));
  await Promise.all([open(), open()]);
  expect(closed).toEqual(['stray']);
  attach('window', 'wanted 2');
  attach('another stray');
  expect([opened, closed]).toEqual([['window'], ['stray', 'another stray']]);
});

test('a page that writes in the name of ever more sites leaves room on the disk', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout'] });
  const folder = await mkdtemp(join(tmpdir(), 'wallet-storage-'));
  const site = join(folder, 'Default/Session Storage');
  let disk = 9_000_000_000;
  const write = async (length: number) => {
    await mkdir(site, { recursive: true });
    await writeFile(join(site, '000003.log'), '');
    await truncate(join(site, '000003.log'), length);
    // The file takes no room by itself.
    vi.mocked(statfs).mockResolvedValue({ bavail: disk - length, bsize: 1 } as StatsFs);
  };
  const devTools = Object.assign(new EventEmitter(), { call: async () => ({ userAgent: 'Browser/1' }) });
  const kill = vi.fn();
  vi.mocked(startBrowser).mockReturnValue({ devTools, kill } as unknown as ReturnType<typeof startBrowser>);
  const start = () => WebBrowser.start({ ...options, folder, userAgents: new Map() });
  try {
    await write(2_000_000_000);
    await start();
    expect(await readdir(site)).toHaveLength(1);
    await vi.advanceTimersByTimeAsync(5_000);
    await expect.poll(() => vi.getTimerCount()).toBe(1);
    await write(4_000_000_000);
    await vi.advanceTimersByTimeAsync(5_000);
    await expect.poll(() => kill.mock.calls.length).toBe(1);
    await start();
    await expect(readdir(site)).rejects.toThrow('ENOENT');
    // The last room of a small disk is the wallet's.
    disk = 700_000_000;
    await write(600_000_000);
    await vi.advanceTimersByTimeAsync(5_000);
    await expect.poll(() => kill.mock.calls.length).toBe(2);
  } finally {
    vi.useRealTimers();
    await rm(folder, { recursive: true });
  }
});
