/*
 * Writes a ".env" with UTF-16 in it to a temporary folder and checks that reading and parsing it
 * give exactly one setting.
 */
import { mkdtemp, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { parseEnv } from '#/config/env';
import { readEnvFile } from './env_file';

/**
 * Ends as lines do on Windows; the carriage return must not end up in the value.
 */
const line = 'BTC_NODES=tcp://127.0.0.1:21001\r\n';

// The first file is UTF-16 throughout and starts with a byte order mark. The second starts as
// plain text and has no mark, so it is read as UTF-8 and the zeros between its letters have to go.
test.each([
  ['made', [Buffer.from(`\ufeff${line}`, 'utf16le')]],
  ['added to', [Buffer.from('# Nodes\n'), Buffer.from(line, 'utf16le')]],
])('a line is found in a file that PowerShell %s', async (_, parts) => {
  const folder = await mkdtemp(join(tmpdir(), 'wallet-env-'));
  await writeFile(join(folder, '.env'), Buffer.concat(parts));
  expect([...parseEnv(await readEnvFile(folder))]).toEqual([['BTC_NODES', 'tcp://127.0.0.1:21001']]);
  await rm(folder, { recursive: true });
});
