import { mkdtemp, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { parseEnv } from '#/config/env';
import { readEnvFile } from './env_file';

test('a line that PowerShell wrote is found', async () => {
  const folder = await mkdtemp(join(tmpdir(), 'wallet-env-'));
  await writeFile(join(folder, '.env'), '\ufeffBTC_NODES=tcp://127.0.0.1:21001\r\n', 'utf16le');
  expect([...parseEnv(await readEnvFile(folder))]).toEqual([['BTC_NODES', 'tcp://127.0.0.1:21001']]);
  await rm(folder, { recursive: true });
});
