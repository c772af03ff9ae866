/*
 * Points the keyring's child process at session buses where nothing answers: a path without a
 * socket, then a socket that accepts and stays silent. The variables are set before each call,
 * because the child inherits them when it starts.
 */
import { mkdtemp, rm } from 'node:fs/promises';
import { createServer, type Socket } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, expect, it, onTestFinished, vi } from 'vitest';
import { createSystemKeyring } from './system_keyring';

afterEach(() => vi.unstubAllEnvs());

it.runIf(process.platform === 'linux')(
  'refuses where no keyring runs, and never uses the kernel’s',
  async () => {
    // With `off` in the surrounding environment, the call would reject before any process started.
    vi.stubEnv('RIVEVIR_KEYRING', 'on');
    vi.stubEnv('DBUS_SESSION_BUS_ADDRESS', 'unix:path=/nowhere');
    await expect(createSystemKeyring().write('test', 'secret')).rejects.toThrow('PlatformFailure');
  },
);

it.runIf(process.platform === 'linux')('gives up on a keyring that does not answer', async () => {
  const folder = await mkdtemp(join(tmpdir(), 'wallet-bus-'));
  const connections: Socket[] = [];
  const silent = createServer((socket) => connections.push(socket));
  await new Promise<void>((resolve) => silent.listen(join(folder, 'bus'), resolve));
  onTestFinished(async () => {
    silent.close();
    await rm(folder, { recursive: true });
  });
  vi.stubEnv('RIVEVIR_KEYRING', 'on');
  vi.stubEnv('DBUS_SESSION_BUS_ADDRESS', `unix:path=${join(folder, 'bus')}`);

  await expect(createSystemKeyring(1_000).read('test')).rejects.toThrow('did not answer in time');
  // Shows that the child had reached the bus, so the time did not run out merely on its start.
  expect(connections).toHaveLength(1);
  // This one has the default limit of 30 seconds, so it is `close` that ends the read.
  const keyring = createSystemKeyring();
  const reading = keyring.read('test');
  keyring.close();
  await expect(reading).rejects.toThrow('its process failed');
});
