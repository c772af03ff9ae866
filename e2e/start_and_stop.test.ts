/*
 * Starts, reloads, stops and kills the host below the page, and checks what survives and what must
 * not. The tests reach the host's files and preferences through a bridge opened from the page, and
 * its data folder directly on disk. One folder serves one host at a time, and a refused start must
 * leave the data as it was.
 */
import { readFile, rename, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { HostProcess } from './driver/host_process';
import { startApp } from './driver/start_app';

test.each([360, 390, 412] as const)('the first screen fits a phone %i wide', async (width) => {
  const app = await startApp({ width });
  // An empty page has no overflow either, so the check waits until something is shown.
  await expect.poll(() => app.page.locator('#app').innerText()).not.toBe('');
  expect(await app.overflow()).toEqual([]);
});

test('a reload begins anew, and the host closes what the old page held', async () => {
  const app = await startApp();
  const old = await app.openBridge();
  const file = await old.files.openWrite('/support/half_written');
  await old.files.writePiece(file, new Uint8Array([1, 2, 3]));

  await app.reload();
  const { files } = await app.openBridge();
  // The handle belongs to the page before the reload, so the new bridge must refuse it. The file
  // that was never finished must not be listed either.
  await expect(files.writePiece(file, new Uint8Array([4]))).rejects.toThrow();
  expect(await files.list('/support')).toEqual([]);
});

test('a killed host loses no write that it had acknowledged', async () => {
  const app = await startApp();
  const { preferences } = await app.openBridge();
  const writes = Array.from({ length: 20 }, (_, value) => ({ kind: 'int', value }) as const);
  // All 20 writes run at once, and the kill comes only after each was acknowledged. From then on
  // none may be lost.
  await Promise.all(writes.map((entry) => preferences.write(`number_${entry.value}`, entry)));
  await app.kill();

  await app.start();
  const kept = await (await app.openBridge()).preferences.load();
  expect(writes.map(({ value }) => kept.get(`number_${value}`))).toEqual(writes);
});

test('a second start over the same data is refused and leaves the first one alone', async () => {
  const app = await startApp();
  await expect(HostProcess.start(app.dataFolder)).rejects.toThrow(/is open already/);
  // Fails if the refused start had harmed the running host.
  await app.reload();
});

test('Ctrl-C ends the host while its page is open, and it starts again at the same address', async () => {
  const app = await startApp();
  // Only the origin is compared, which includes the port.
  const { origin } = new URL(app.host.address);
  await app.stop();
  await app.start();
  expect(new URL(app.host.address).origin).toBe(origin);
});

test('a window whose host has ended keeps nothing of what it showed', async () => {
  const app = await startApp();
  await app.stop();
  await app.text('The wallet has stopped').waitFor();
  // Nothing but the element with the message may be left in the body.
  expect(await app.page.locator('body > *').count()).toBe(1);
});

test('a host whose data another computer has taken over ends, and its window says why', async () => {
  const app = await startApp();
  const { preferences } = await app.openBridge();
  await preferences.write('before', { kind: 'bool', value: true });
  await app.reload();
  app.expectError(/ERR_CONNECTION_/); // Of what it was still loading.
  const use = join(app.dataFolder, 'host.json');
  // Changes the id in the file, as if another computer had written its own there. The running host
  // has to notice this by itself.
  await writeFile(use, (await readFile(use, 'utf8')).replace(/"id":"/, '"id":"other-'));
  await app.text('Open somewhere else').waitFor();
  await expect.poll(() => app.log.join()).toContain('It goes on there, and ends here.');
  // The host that gives way must not write its own id back over the new one.
  expect(await readFile(use, 'utf8')).toContain('"id":"other-');
});

test('a start without the folder of the wallets is refused until it is back', async () => {
  const app = await startApp({ network: 'none', wallets: ['zano'] });
  await app.stop();
  // Both names are there for certain; the empty strings below only satisfy the compiler.
  const [support, away] = ['support', 'away'].map((name) => join(app.dataFolder, name));
  await rename(support ?? '', away ?? '');
  await expect(HostProcess.start(app.dataFolder)).rejects.toThrow(/"support".* is missing/);
  // The folder returns unchanged, so the next start has to succeed.
  await rename(away ?? '', support ?? '');
  await app.start();
});
