import { existsSync } from 'node:fs';
import { mkdtemp, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { startBrowser } from './browser';

/** Leaves behind what browsers leave when they are killed. */
const browser = `#!/bin/sh
cd "$(dirname "$0")"
mkdir socket && touch socket/SingletonSocket socket/SingletonCookie
ln -s "a-computer-$$" profile/SingletonLock
ln -s "$PWD/socket/SingletonSocket" profile/SingletonSocket
exec sleep 60
`;

test.skipIf(process.platform === 'win32')(
  'a killed browser leaves nothing among the temporary files, and no other one takes what it uses',
  async () => {
    const folder = await mkdtemp(join(tmpdir(), 'wallet-browser-'));
    const program = join(folder, 'browser');
    await writeFile(program, browser, { mode: 0o700 });
    const profile = join(folder, 'profile');
    const running = startBrowser(program, profile, []);
    await expect.poll(() => existsSync(join(profile, 'SingletonSocket'))).toBe(true);
    await startBrowser('/usr/bin/false', profile, []).ended;
    expect(existsSync(join(folder, 'socket/SingletonSocket'))).toBe(true);
    await running.kill();
    expect(existsSync(join(folder, 'socket'))).toBe(false);
    await rm(folder, { recursive: true });
  },
);
