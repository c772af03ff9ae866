/*
 * Tests the simulated phone itself: lifecycle, clocks, timers, network, fingerprint sensor, camera
 * and backup files, without the app's own screens. After `openBridge` the page holds
 * `window.device` instead of the app, and the tests call it there or through the services that
 * `openBridge` returns. The `app` object plays the outside world, moving time, network and window,
 * and the tests read what the page hears of it.
 */
import { mkdtemp, rm, writeFile } from 'node:fs/promises';
import { createServer } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, onTestFinished, test } from 'vitest';
import { listening } from '../host/testing/listening';
import { answerSaveDialogs } from './driver/backup_file';
import { startApp } from './driver/start_app';

test('the app hears that the person turns to another one and comes back', async () => {
  const app = await startApp();
  await app.openBridge();
  // The handle leaves the array in the page, so the observer goes on filling it and each
  // `jsonValue` reads its present state.
  const states = await app.page.evaluateHandle(() => {
    const seen: string[] = [];
    window.device?.lifecycle.observe((state) => seen.push(state));
    return seen;
  });

  await app.background();
  await expect.poll(() => states.jsonValue()).toEqual(['inactive', 'hidden', 'paused']);
  await app.resume();
  await expect
    .poll(() => states.jsonValue())
    .toEqual(['inactive', 'hidden', 'paused', 'hidden', 'inactive', 'resumed']);
});

test('time that passes moves both clocks; setting the wall clock moves that one alone', async () => {
  const hour = 3_600_000;
  const app = await startApp();
  await app.openBridge();
  const read = () =>
    app.page.evaluate(() => ({ wall: window.device?.clock.now(), passed: window.device?.clock.elapsed() }));
  // Rounding to whole hours swallows the moments that really pass between two reads. Index 0 is
  // the wall clock, index 1 the time passed.
  const hoursSince = async ({ wall = 0, passed = 0 }) => {
    const now = await read();
    return [now.wall, now.passed].map((time, clock) =>
      Math.round(((time ?? 0) - (clock === 0 ? wall : passed)) / hour),
    );
  };

  const start = await read();
  await app.advanceClock(3 * hour);
  expect(await hoursSince(start)).toEqual([3, 3]);
  // The wall clock ends at 3 - 5 = -2 hours from the start, while the time passed stays at 3.
  await app.shiftWallClock(-5 * hour);
  expect(await hoursSince(start)).toEqual([-2, 3]);
});

test('timers come due in their order as the time passes, but not while the phone sleeps', async () => {
  const minute = 60_000;
  const app = await startApp();
  await app.openBridge();
  const fired = await app.page.evaluateHandle((minute) => {
    const seen: number[] = [];
    for (const minutes of [4, 2, 1, 3]) {
      const timer = setTimeout(() => seen.push(minutes), minutes * minute);
      if (minutes === 2) {
        clearTimeout(timer);
      }
    }
    return seen;
  }, minute);
  await app.background();
  await app.advanceClock(2 * minute);
  await app.resume();
  // The two minutes in the background don't count. After three more, 1 and 3 are due, 2 was
  // cleared and 4 is still to come; had the sleep counted, five minutes would have fired 4 as
  // well.
  await app.advanceClock(3 * minute);
  await expect.poll(() => fired.jsonValue()).toEqual([1, 3]);
});

test('without a network what is connected breaks and nothing connects, until it is back', async () => {
  const { port, close } = await listening(createServer());
  onTestFinished(close);
  const address = { host: '127.0.0.1', port, tls: false };

  const app = await startApp();
  const { connectivity, sockets } = await app.openBridge();
  // Connected before the network goes, so that the read below shows an open connection breaking.
  const connection = await sockets.connect(address);
  await app.setNetwork('none');
  expect(await connectivity.check()).toEqual(['none']);
  await expect(sockets.read(connection)).rejects.toThrow('the network is down');
  await expect(sockets.connect(address)).rejects.toThrow('the network is down');

  await app.setNetwork('wifi');
  expect(await connectivity.check()).toEqual(['wifi']);
  await sockets.destroy(await sockets.connect(address));
});

test('the fingerprint sensor tells the owner from a stranger', async () => {
  const app = await startApp({ sensor: true });
  await app.openBridge();
  const touch = () =>
    app.page.evaluate(() => window.device?.localAuth.authenticate({ reason: '', biometricOnly: false }));
  expect(await app.page.evaluate(() => window.device?.localAuth.enrol({ reason: '' }))).toBe(true);
  expect(await touch()).toBe(true);
  await app.sensor.recognise(false);
  expect(await touch()).toBe(false);
  // The sensor stays as `recognise` left it until told otherwise; one refusal must not shut the
  // owner out.
  await app.sensor.recognise(true);
  expect(await touch()).toBe(true);
});

test('the camera sees what is held before it', async () => {
  const folder = await mkdtemp(join(tmpdir(), 'wallet-camera-'));
  onTestFinished(() => rm(folder, { recursive: true }));
  const camera = join(folder, 'red.y4m');
  const [width, height] = [320, 240];
  // One frame as planes: 320 × 240 = 76,800 bytes of brightness, then two colour planes of a
  // quarter of that, 19,200 each, since 4:2:0 halves both directions. Brightness 81 with 90 and
  // 240 makes red.
  const red = [
    Buffer.alloc(width * height, 81),
    Buffer.alloc((width * height) / 4, 90),
    Buffer.alloc((width * height) / 4, 240),
  ];
  const header = `YUV4MPEG2 W${width} H${height} F30:1 Ip A1:1 C420jpeg\nFRAME\n`;
  await writeFile(camera, Buffer.concat([Buffer.from(header), ...red]));

  const app = await startApp({ camera });
  await app.openBridge();
  const colour = await app.page.evaluate(async () => {
    const session = await window.device?.camera.open();
    const video = document.createElement('video');
    video.srcObject = session?.stream ?? null;
    await video.play();
    const canvas = new OffscreenCanvas(1, 1).getContext('2d');
    // The whole frame is squeezed into one pixel, which outlives the closed session.
    canvas?.drawImage(video, 0, 0, 1, 1);
    session?.close();
    return [...(canvas?.getImageData(0, 0, 1, 1).data ?? [])];
  });
  expect(colour[0]).toBeGreaterThan(200);
  expect(colour[1]).toBeLessThan(60);
});

test('a backup file goes where the person says, and a failed one leaves nothing to mistake for it', async () => {
  const app = await startApp();
  await app.openBridge();
  const { page } = app;
  // Reply and failure both come back as one string, the reply as JSON and an error as its code. So
  // 'false' below is the plain answer `false`, that of a cancelled dialog.
  const invoke = (method: 'save' | 'pick', waitMs = 0) =>
    page.evaluate(
      async ([method, waitMs]) => {
        // Playwright's `evaluate` counts as a tap in Chromium, and a tap is good for about five
        // seconds. Waiting 5.5 inside the page lets it run out.
        await new Promise((resolve) => setTimeout(resolve, waitMs));
        const channel = window.device?.channels.channel('doz.iredarezavovi.ziv/backup_file');
        const bytes = new TextEncoder().encode('a backup');
        try {
          const reply = await channel?.invoke(method, { name: 'a.twbackup', bytes, maxBytes: 8 });
          return JSON.stringify(reply);
        } catch (error) {
          return (error as { code?: string }).code;
        }
      },
      [method, waitMs] as const,
    );
  /** What lies in the place that the dialog names from now on. */
  const savedTexts = () =>
    page.evaluate(async () => {
      const texts: string[] = [];
      const folder = await navigator.storage.getDirectory();
      for await (const file of folder.values()) {
        texts.push(file instanceof FileSystemFileHandle ? await (await file.getFile()).text() : file.name);
      }
      return texts;
    });

  // The last tap was too long ago. Without a window the browser answers as somebody who cancels.
  const late = await Promise.all([invoke('save', 5_500), invoke('pick', 5_500)]);
  expect(late).toEqual(['needs_tap', 'needs_tap']);
  // A tap that comes at the same moment as such an answer can be taken for the old one.
  await expect.poll(() => invoke('save')).toBe('false');

  // Browsers open no dialog over a window that is smaller than this.
  expect(await page.evaluate(() => outerWidth)).toBe(400);

  await answerSaveDialogs(app);
  expect(await invoke('save')).toBe('true');
  expect(await savedTexts()).toEqual(['a backup']);
  // Here the writing goes through and only the last step, closing the file, fails. The empty
  // folder afterwards shows that nothing of that try was left behind.
  await page.evaluate(() => {
    FileSystemWritableFileStream.prototype.close = () =>
      Promise.reject(new DOMException('full', 'AbortError'));
  });
  expect(await invoke('save')).toBe('not_written');
  expect(await savedTexts()).toEqual([]);

  // Bytes turned to JSON become an object with an entry for each index. The eight characters of 'a
  // backup' just fit `maxBytes`, the nine of 'too large' don't.
  for (const [text, reply] of [
    ['a backup', '{"bytes":{"0":97,"1":32,"2":98,"3":97,"4":99,"5":107,"6":117,"7":112},"name":"a"}'],
    ['too large', 'too_large'],
  ] as const) {
    const file = { name: 'a', mimeType: '', buffer: Buffer.from(text) };
    // The wait has to be set up before `pick` opens the chooser, and is awaited last so that an
    // error in choosing fails the test.
    const choosing = page.waitForEvent('filechooser').then((chooser) => chooser.setFiles(file));
    expect(await invoke('pick')).toBe(reply);
    await choosing;
  }
});
