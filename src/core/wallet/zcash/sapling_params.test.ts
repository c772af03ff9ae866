import { blake2b } from '@noble/hashes/blake2.js';
import { bytesToHex } from '@noble/hashes/utils.js';
import { afterEach, expect, test, vi } from 'vitest';
import { createFakeDevice } from '#/platform/fake_device';
import { FileSystemError } from '#/platform/files/file_system';
import { FakeHttp, type FakeResponse } from '#/platform/http/fake_http';
import { AppLogger } from '../../utils/logger';
import { SaplingParams } from './sapling_params';
import { FakeZcashEngine } from './testing/fake_zcash_engine';
import { ZcashEngines } from './zcash_engines';

const folder = '/support/.zcash-params';
const contents = { spend: new Uint8Array(200_000).fill(7), output: new Uint8Array(3_000).fill(8) };
const paramFiles = (['spend', 'output'] as const).map((name) => ({
  name,
  size: contents[name].length,
  digest: bytesToHex(blake2b(contents[name])),
  mirrors: [`https://first.test/${name}`, `https://second.test/${name}`],
}));

afterEach(() => AppLogger.init());

function setUp(answer: (url: string) => FakeResponse = () => ({ status: 404 })) {
  const engine = new FakeZcashEngine();
  const http = new FakeHttp(({ url }) => answer(url));
  const { files } = createFakeDevice();
  engine.does.hasSaplingParams = async () =>
    (await files.exists(`${folder}/spend`)) && (await files.exists(`${folder}/output`));
  const engines = new ZcashEngines(engine.engines, '/support');
  const params = new SaplingParams(engines, { files, http: http.clients, paramFiles });
  const asked = () => http.requests.map(({ url }) => url);
  return { engine, files, params, asked };
}

const lookupFails = new Error('DNS error: no such host');
const serve = (url: string): FakeResponse => ({
  body: url.endsWith('spend') ? contents.spend : contents.output,
});

test('the engine gets them itself, for all who ask at the same time', async () => {
  const { asked, engine, params } = setUp();
  await Promise.all([params.download(), params.download()]);
  expect([engine.valuesOf('downloadSaplingParams').length, params.arePresent, asked()]).toEqual([
    1,
    true,
    [],
  ]);
});

test('without its host they come from the mirrors, and only those that are missing', async () => {
  const { asked, engine, files, params } = setUp((url) =>
    url.includes('first') ? { status: 404 } : serve(url),
  );
  engine.failNext('downloadSaplingParams', lookupFails);
  await files.makeFolder(folder);
  await files.writeBytes(`${folder}/output`, contents.output);
  await params.download();
  expect(asked()).toEqual(['https://first.test/spend', 'https://second.test/spend']);
  expect(await files.readBytes(`${folder}/spend`)).toEqual(contents.spend);
  expect(params.arePresent).toBe(true);
});

test.each([
  ['got 199999 bytes, expected 200000', contents.spend.slice(1)],
  ['body longer than 200000 bytes', new Uint8Array(200_001)],
  ['BLAKE2b mismatch', new Uint8Array(200_000)],
])('no file appears that is not genuine: %s', async (complaint, body) => {
  const { engine, files, params } = setUp(() => ({ body }));
  engine.failNext('downloadSaplingParams', lookupFails);
  await files.makeFolder(folder);
  await files.writeBytes(`${folder}/spend`, new Uint8Array(200_000)); // Damaged, of the right size.
  await expect(params.download()).rejects.toThrow(
    'Sapling parameters download failed: DNS error: no such host\n\n' +
      `Mirrors: Could not fetch spend from any mirror — first.test: ${complaint}; second.test: ${complaint}`,
  );
  expect((await files.list(folder)).map(({ name }) => name)).toEqual(['spend']);
  expect(params.arePresent).toBe(false);
});

test('a full disk is told as one', async () => {
  const { engine, files, params } = setUp(serve);
  engine.failNext('downloadSaplingParams', lookupFails);
  const error = new FileSystemError('ENOSPC', folder, 'ENOSPC: no space left on device, write');
  files.fail = (operation) => (operation === 'writeBytes' ? error : null);
  await expect(params.download()).rejects.toMatchObject({ reason: 'unrecorded' });
});

test('an engine that never ends its download makes way for the mirrors', async () => {
  const { asked, engine, params } = setUp(serve);
  vi.useFakeTimers();
  engine.does.downloadSaplingParams = () => new Promise(() => {});
  const download = params.download();
  await vi.advanceTimersByTimeAsync(10 * 60_000);
  vi.useRealTimers();
  await download;
  expect([engine.valuesOf('downloadSaplingParams').length, asked().length]).toEqual([1, 2]);
});

test('other trouble of the engine is given time', async () => {
  vi.useFakeTimers();
  const { asked, engine, params } = setUp(serve);
  engine.failNext('downloadSaplingParams', new Error('busy'), 2);
  const download = params.download();
  await vi.advanceTimersByTimeAsync(6_000);
  await download;
  vi.useRealTimers();
  expect([engine.valuesOf('downloadSaplingParams').length, asked()]).toEqual([3, []]);
});
