import { mkdir, mkdtemp, readdir, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import type { HostEnvironment } from '../host_service';
import { givenFolderIn } from './web_browser';
import { WebBrowserSeat } from './web_browser_seat';

test('what people gave to pages ends with the browser, unless another host has the folder by then', async () => {
  const dataFolder = await mkdtemp(join(tmpdir(), 'wallet-seat-'));
  let isHeld = true;
  const environment = {
    dataFolder,
    browser: 'none',
    controls: { on: () => {} },
    log: console,
    hold: {
      lost: new Promise<void>(() => {}),
      async confirm() {
        if (!isHeld) {
          throw new Error('Another host has it');
        }
      },
    },
  } as unknown as HostEnvironment;
  const place = join(dataFolder, 'web');
  const give = async () => {
    const folder = join(givenFolderIn(place), 'page');
    await mkdir(folder, { recursive: true });
    await writeFile(join(folder, 'passport.png'), 'red');
  };
  try {
    // An earlier host was killed.
    await give();
    const seat = new WebBrowserSeat(environment);
    await expect.poll(() => readdir(place)).toEqual([]);
    await give();
    await seat.vacate('close');
    expect(await readdir(place)).toEqual([]);
    await give();
    isHeld = false;
    await seat.vacate('kill');
    expect(await readdir(place)).toEqual(['given']);
  } finally {
    await rm(dataFolder, { recursive: true, force: true });
  }
});
