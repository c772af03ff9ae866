import { randomBytes } from 'node:crypto';
import { mkdir } from 'node:fs/promises';
import { homedir } from 'node:os';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { startHostServer } from './host_server';
import { createServiceTable } from './service_table';

const dataFolder = process.env.RIVEVIR_DATA ?? join(homedir(), '.local', 'share', 'rivevir-ovuvor');
await mkdir(dataFolder, { recursive: true, mode: 0o700 });
const log = { info: console.info, warn: console.warn };
const secret = randomBytes(32).toString('hex');
const server = await startHostServer({
  pageFolder: fileURLToPath(new URL('../page', import.meta.url)),
  port: Number(process.env.RIVEVIR_PORT ?? 0),
  secret,
  services: createServiceTable({ dataFolder, log, controls: { on: () => {} } }),
  log,
});
console.info(`${server.origin}/#${secret}`);
