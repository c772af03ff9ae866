import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { mkdtemp, readdir, readFile, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { beforeEach, expect, onTestFinished, test } from 'vitest';
import { openAppWindow } from '../host/browser/app_window';
import { windowCookie, windowPath } from '../host/page/host_server';
import { openPageFiles } from '../host/page/page_files';
import { startHost } from '../host/start_host';
import { hasShippedBrowser, shippedBrowserProgram } from './driver/shipped_browser';

const build = fileURLToPath(new URL('../dist/', import.meta.url));

let folder: string;

beforeEach(async () => {
  folder = await mkdtemp(join(tmpdir(), 'wallet-window-'));
  return () => rm(folder, { recursive: true, force: true, maxRetries: 5 });
});

/** Command lines of the running processes that name the test's folder. */
async function commandLines(): Promise<string[]> {
  const processes = (await readdir('/proc')).filter((name) => /^\d+$/.test(name));
  const lines = await Promise.all(
    processes.map((id) => readFile(`/proc/${id}/cmdline`, 'utf8').catch(() => '')),
  );
  return lines.filter((line) => line.includes(folder));
}

test.runIf(hasShippedBrowser)(
  'the window shows the wallet, tells its secret to no other user, and closes whole',
  async () => {
    const warnings: string[] = [];
    const log = { info: () => {}, warn: (text: string) => warnings.push(text) };
    const host = await startHost({
      projectFolder: folder,
      settings: { dataFolder: join(folder, 'data'), port: null },
      page: await openPageFiles(join(build, 'page')),
      cloud: null,
      controls: { on: () => {} },
      log,
    });
    const window = await openAppWindow({
      programs: ['/usr/bin/false', await shippedBrowserProgram()],
      profileFolder: join(folder, 'profile'),
      address: host.origin + windowPath,
      key: { name: windowCookie, value: host.secret },
      log,
    });
    expect(warnings).toEqual([expect.stringContaining('/usr/bin/false can not show the wallet')]);
    await expect.poll(() => host.hasPage, { timeout: 10_000 }).toBe(true);
    const lines = await commandLines();
    expect(lines).not.toEqual([]);
    expect(lines.join('\n')).not.toContain(new URL(host.address).hash.slice(1));

    await window?.close();
    await expect.poll(commandLines, { timeout: 5_000 }).toEqual([]);
    expect(host.hasPage).toBe(false);
    await host.stop();
  },
);

test.runIf(hasShippedBrowser)('a killed host takes its window along', async () => {
  const host = spawn(process.execPath, [join(build, 'host/main.js')], {
    env: {
      ...process.env,
      RIVEVIR_DATA: join(folder, 'data'),
      RIVEVIR_BROWSER: await shippedBrowserProgram(),
    },
    stdio: 'ignore',
  });
  onTestFinished(() => void host.kill('SIGKILL'));
  await expect
    .poll(async () => (await commandLines()).join('\n'), { timeout: 10_000 })
    .toContain('/chromium\0--headless');
  host.kill('SIGKILL');
  await expect.poll(commandLines, { timeout: 5_000 }).toEqual([]);
});

test('whoever can not start the wallet reads why in a window', async () => {
  const [browser, shown] = ['browser.sh', 'shown'].map((name) => join(folder, name));
  await writeFile(browser ?? '', `#!/bin/sh\necho "$@" > '${shown}'\n`, { mode: 0o700 });
  await writeFile(join(folder, 'data'), 'no folder');
  const host = spawn(process.execPath, [join(build, 'host/main.js')], {
    env: { ...process.env, RIVEVIR_DATA: join(folder, 'data'), RIVEVIR_BROWSER: browser },
    stdio: 'ignore',
  });
  expect(await once(host, 'exit')).toEqual([1, null]);
  expect(decodeURIComponent(await readFile(shown ?? '', 'utf8'))).toContain('can not be used');
});
