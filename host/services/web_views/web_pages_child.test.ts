/*
 * Runs the browser host against real processes, first with a profile folder that can't be made,
 * then with a small script that plays the browser. That script writes its process id beside itself
 * before it answers any command, so once a start has succeeded the tests can read the id and ask
 * the system whether the process still runs.
 */
import { fork } from 'node:child_process';
import { mkdtemp, readFile, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { expect, test } from 'vitest';
import { ChildCalls } from '../../children/child_calls';
import { childModule } from '../../children/child_module';
import { isRunning } from '../../children/is_running';
import { WebPagesChild } from './web_pages_child';

const options = { programs: ['any'], flags: [], scale: 1, ownPort: null, sessionCookies: [] };

test('a disk that takes no profile is no missing browser', async () => {
  // Nothing can be written below a file.
  const folder = `${fileURLToPath(import.meta.url)}/web`;
  // A path below a file gives ENOTDIR on POSIX and ENOENT on Windows, and the pattern matches
  // both.
  await expect(WebPagesChild.start({ ...options, folder }, () => {}, console)).rejects.toThrow(/ENO/);
  expect(await WebPagesChild.start({ ...options, programs: [], folder }, () => {}, console)).toBeNull();
});

/** Says what cookies it has only when it is to end, and doesn't end. */
const busyBrowser = `#!${process.execPath}
const { createReadStream, writeFileSync, writeSync } = require('node:fs');
writeFileSync(__filename + '.id', String(process.pid));
setTimeout(() => process.exit(), 30_000);
const answer = (id) => writeSync(4, JSON.stringify({ id, result: { userAgent: 'Busy', cookies: [] } }) + '\\0');
let cookies = 0;
let unread = '';
createReadStream('', { fd: 3 }).on('data', (text) => {
  const commands = (unread + text).split('\\0');
  unread = commands.pop();
  for (const { id, method } of commands.map((command) => JSON.parse(command))) {
    if (method === 'Storage.getCookies') {
      cookies = id;
    } else {
      answer(method === 'Browser.close' ? cookies : id);
    }
  }
});
`;

test.skipIf(process.platform === 'win32')(
  'a browser that is too busy to end is ended, also when the host has gone',
  async () => {
    const folder = await mkdtemp(join(tmpdir(), 'wallet-busy-'));
    // For 'left' this gives the program `left`, its id in `left.id` and its profile in
    // `left.profile`, so the two browsers share no files.
    const start = async (name: string) => {
      const program = join(folder, name);
      // Needs the execute bit, as the script is started by its shebang line.
      await writeFile(program, busyBrowser, { mode: 0o700 });
      const isThere = async () => isRunning(Number(await readFile(`${program}.id`, 'utf8')));
      return { isThere, options: { ...options, programs: [program], folder: `${program}.profile` } };
    };
    const [left, closed] = await Promise.all([start('left'), start('closed')]);

    // Forked directly so that the test holds the channel and can cut it. Advanced serialization
    // keeps `userAgents` a Map, which JSON would turn into `{}`.
    const pages = fork(await childModule('web_pages_process'), {
      serialization: 'advanced',
      stdio: 'ignore',
    });
    const calls = new ChildCalls({
      post: (message) => void pages.send(message as object),
      onMessage: (listener) => pages.on('message', listener),
    });
    await calls.call('start', { ...left.options, userAgents: new Map() });
    expect(await left.isThere()).toBe(true);
    // Not awaited, because the channel is cut next and no answer may come.
    void calls.call('close');
    pages.disconnect();

    const child = await WebPagesChild.start(closed.options, () => {}, console);
    expect(await closed.isThere()).toBe(true);
    await child?.end('close');
    expect(await closed.isThere()).toBe(false);
    // Polled, since nothing tells the test when this process ends. The script's own exit after 30
    // seconds can't satisfy it within the 20-second limit.
    await expect.poll(left.isThere).toBe(false);
    await rm(folder, { recursive: true });
  },
  20_000,
);
