import { expect, test } from 'vitest';
import { HostProcess } from './driver/host_process';
import { startApp } from './driver/start_app';

test.each([360, 390, 412] as const)('the first screen fits a phone %i wide', async (width) => {
  const app = await startApp({ width });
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
  await expect(files.writePiece(file, new Uint8Array([4]))).rejects.toThrow();
  expect(await files.list('/support')).toEqual([]);
});

test('a killed host loses no write that it had acknowledged', async () => {
  const app = await startApp();
  const { preferences } = await app.openBridge();
  const writes = Array.from({ length: 20 }, (_, value) => ({ kind: 'int', value }) as const);
  await Promise.all(writes.map((entry) => preferences.write(`number_${entry.value}`, entry)));
  await app.kill();

  await app.start();
  const kept = await (await app.openBridge()).preferences.load();
  expect(writes.map(({ value }) => kept.get(`number_${value}`))).toEqual(writes);
});

test('a second start over the same data is refused and leaves the first one alone', async () => {
  const app = await startApp();
  await expect(HostProcess.start(app.dataFolder)).rejects.toThrow(/is open already/);
  await app.reload();
});

test('Ctrl-C ends the host while its page is open, and it starts again at the same address', async () => {
  const app = await startApp();
  const { origin } = new URL(app.host.address);
  await app.stop();
  await app.start();
  expect(new URL(app.host.address).origin).toBe(origin);
});
