/*
 * Runs the built practice command as a Monero node in a child process, points the app at it and
 * pays a new wallet with the same command. The setting that the node prints ties them together: it
 * goes into the .env file of the folder where the later commands run, and into the app's settings.
 * The command must have been built to dist beforehand.
 */
import { execFile, spawn } from 'node:child_process';
import { mkdtemp, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join, resolve } from 'node:path';
import { createInterface } from 'node:readline';
import { promisify } from 'node:util';
import { expect, onTestFinished, test, vi } from 'vitest';
import { freePort } from '../host/engines/monero/testing/private_monerod';
import { readyPin } from './driver/ready_folder';
import { startApp } from './driver/start_app';

const command = resolve('dist/host/practice_command.js');
const minute = { timeout: 60_000 };

test('a person pays a Monero wallet with practice coins', async () => {
  const folder = await mkdtemp(join(tmpdir(), 'monero-practice-'));
  onTestFinished(() => rm(folder, { recursive: true }));
  const port = await freePort();
  const node = spawn(process.execPath, [command, 'node', 'monero', `${port}`], {
    stdio: ['pipe', 'pipe', 'inherit'],
  });
  onTestFinished(async () => {
    // Listening starts before the kill, so the exit can't be missed.
    const ended = new Promise((done) => node.once('exit', done));
    node.kill();
    await ended;
  });
  // Lines without the setting leave this empty and reading goes on, until one has it or the output
  // ends.
  let setting = '';
  for await (const line of createInterface(node.stdout)) {
    setting = /XMR_NODES=(.*)/.exec(line)?.[1] ?? '';
    if (setting !== '') {
      break;
    }
  }
  await writeFile(join(folder, '.env'), `XMR_NODES=${setting}`);
  const practise = (...words: string[]) =>
    promisify(execFile)(process.execPath, [command, ...words], { cwd: folder });

  vi.stubEnv('RIVEVIR_MONERO_CHAIN', 'practice');
  onTestFinished(() => void vi.unstubAllEnvs());
  const app = await startApp({ settings: { XMR_NODES: setting } });
  await app.key('chain_row_monero').tap();
  await app.key('wallets_create').tap();
  await app.choosePin(readyPin);
  const address = await app.addressOf('Monero');
  await practise('fund', address, '5');
  // The text may match in part, and "5 XMR" is also in "7.5 XMR", so the first sum is awaited
  // before the second payment is made.
  await app.key('home_assets').filter({ hasText: '5 XMR' }).waitFor(minute);
  await practise('pay', address, '2.5', 'XMR');
  await app.key('home_assets').filter({ hasText: '7.5 XMR' }).waitFor(minute);
  // execFile rejects when the command exits with an error, and its message includes what was
  // written to stderr.
  await expect(practise('pay', address, 'much')).rejects.toThrow('"much" is not an amount of XMR');
});
