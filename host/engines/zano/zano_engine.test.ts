/*
 * Tests which engines are announced as practice ones, and that the variable RIVEVIR_ZANO_ENGINE
 * puts another module in the place of the practice engine. Each test has a host of its own, and
 * stubbed variables are undone after it, so that no setting reaches the next test.
 */
import { writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { practiceNotices } from '../chosen_engine';
import { type PracticeHost, startPracticeHost } from './testing/practice_host';

let host: PracticeHost;
beforeEach(async () => {
  host = await startPracticeHost();
});
afterEach(async () => {
  vi.unstubAllEnvs();
  await host.stop();
});

test('which coins are for practice is said without any engine, so that it tells nothing of hidden wallets', async () => {
  const notice = (name: string) =>
    `Engines: ${name} is a practice engine: its coins are not real, and it moves no real ones.`;
  expect(practiceNotices()).toEqual([notice('zano'), notice('zcash')]);
  await host.startEngine();
  // An engine has been started and initialized by now, yet the log must show nothing of it.
  expect(host.log).toEqual([]);
  vi.stubEnv('RIVEVIR_ZANO_ENGINE', '/other.mjs');
  expect(practiceNotices()).toEqual([notice('zcash')]);
});

test('a setting puts another engine in its place', async () => {
  const path = join(host.dataFolder, 'other engine.mjs');
  await writeFile(
    path,
    `export const createEngine = ({ resolvePath }) => ({
      methods: { ZANO_PlainWallet_init: (address, folder) => JSON.stringify({ folder: resolvePath(folder) }) },
    });`,
  );
  // Set before the engine starts, though the host runs already.
  vi.stubEnv('RIVEVIR_ZANO_ENGINE', path);
  const engine = await host.startEngine();
  // The reply has no `result`, so ZanoCalls hands it over whole.
  expect(await engine.call('init', '', '/support', 0)).toEqual({ folder: join(host.dataFolder, 'support') });
});
