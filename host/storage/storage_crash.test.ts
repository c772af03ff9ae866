/*
 * Kills a writing process at random moments and checks that the disk holds whatever it had
 * acknowledged. The writer is bundled once, then run eight times over one data folder, so each
 * round goes on from what the last kill left. Its printed lines are the record of acknowledged
 * numbers; the services, opened here over the same folder, give the stored ones.
 */
import { spawn } from 'node:child_process';
import { mkdir, mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { build } from 'vite';
import { expect, it, onTestFinished } from 'vitest';
import type { HostEnvironment, PageSession } from '../services/host_service';
import { createPreferencesService } from './preferences_service';
import { createSecretStoreService } from './secret_store_service';

const source = (path: string) => fileURLToPath(new URL(path, import.meta.url));

/** Runs the writer until it acknowledged one write of each kind, then kills it at some later moment. */
async function writeUntilKilled(script: string, dataFolder: string): Promise<Map<string, number>> {
  const writer = spawn(process.execPath, [script, dataFolder], { stdio: ['ignore', 'pipe', 'inherit'] });
  let output = '';
  let killing = false;
  writer.stdout.setEncoding('utf8').on('data', (text) => {
    output += text;
    // Searches all output so far, since a chunk may end within a line. The flag keeps later chunks
    // from setting more timers.
    if (!killing && ['first', 'second', 'secret'].every((name) => output.includes(name))) {
      killing = true;
      setTimeout(() => writer.kill('SIGKILL'), 10 + Math.random() * 60);
    }
  });
  // Unlike `exit`, `close` waits until the output has been read to its end.
  await new Promise((resolve) => writer.on('close', resolve));
  // Drops what follows the last newline, which the kill may have cut: in "first 12\nsecond 1" the
  // 1 could be the start of 12.
  const lines = output.split('\n').slice(0, -1);
  return new Map(lines.map((line) => [line.split(' ')[0] ?? '', Number(line.split(' ')[1])]));
}

it('loses no acknowledged write when the host is killed, and keeps their order', async () => {
  const folder = await mkdtemp(join(tmpdir(), 'wallet-crash-'));
  onTestFinished(() => rm(folder, { recursive: true }));
  await build({
    configFile: false,
    logLevel: 'error',
    resolve: { alias: { '#/': source('../../src/') } },
    build: {
      ssr: source('../testing/storage_writer.ts'),
      outDir: folder,
      emptyOutDir: false,
      target: 'node20',
    },
  });
  const dataFolder = join(folder, 'data');
  await mkdir(dataFolder);
  const log: string[] = [];
  const environment: HostEnvironment = {
    projectFolder: folder,
    dataFolder,
    log: { info: (text) => log.push(text), warn: (text) => log.push(text) },
    controls: { on: () => {} },
  };
  const session: PageSession = { emit: () => {}, onEnd: () => {} };

  for (let round = 0; round < 8; round++) {
    const acknowledged = await writeUntilKilled(join(folder, 'storage_writer.js'), dataFolder);
    const preferences = createPreferencesService(environment);
    const secrets = createSecretStoreService(environment);
    const stored = await preferences.connect(session).load();
    const [first, second] = ['first', 'second'].map((name) => Number(stored.get(name)?.value));
    const secret = Number(await secrets.connect(session).read('secret'));

    // Fails when the writer acknowledged nothing, where the comparisons with 0 below could pass.
    expect(acknowledged.get('first')).toBeGreaterThan(0);
    // The disk may be ahead, as a kill can fall between a save and its line: 41 acknowledged and
    // 42 stored passes, 40 does not.
    expect(first).toBeGreaterThanOrEqual(acknowledged.get('first') ?? Number.NaN);
    expect(second).toBeGreaterThanOrEqual(acknowledged.get('second') ?? 0);
    expect(secret).toBeGreaterThanOrEqual(acknowledged.get('secret') ?? 0);
    // Each round calls for `first` before `second` and awaits both, so 7 and 6 can be found, but 6
    // and 7 would mean a broken order.
    expect(Number(first) - Number(second)).toBeOneOf([0, 1]);
    await preferences.close?.();
    await secrets.close?.();
  }
  expect(log).toEqual([]);
}, 30_000);
