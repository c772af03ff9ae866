/*
 * Checks which addresses reach the system's opener, and in what form. Each test has a fresh
 * folder, in which a small script can play the opener and write its arguments to the file `seen`.
 * That file shows what arrived; when it is missing, no program ran.
 */
import { chmod, mkdtemp, readFile, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test } from 'vitest';
import type { HostLink } from '#/platform/host_link';
import { type LocalHost, startLocalHost } from '../testing/local_host';
import { createLinksService } from './links_service';
import { createServiceTable } from './service_table';

let folder: string;
let opener: string;
let host: LocalHost;
let link: HostLink;

/** A program in the place of the system's opener: it writes down its arguments, one a line. */
async function installOpener(exitCode: number) {
  await writeFile(
    opener,
    `#!${process.execPath}
require('node:fs').writeFileSync(${JSON.stringify(join(folder, 'seen'))}, process.argv.slice(2).join('\\n'));
process.exit(${exitCode});
`,
  );
  await chmod(opener, 0o700);
}

/** Only there can a script take that place. */
const hasScripts = process.platform !== 'win32';

const seen = () => readFile(join(folder, 'seen'), 'utf8');

beforeEach(async () => {
  folder = await mkdtemp(join(tmpdir(), 'wallet-links-'));
  opener = join(folder, 'opener.cjs');
  host = await startLocalHost((environment) => ({
    ...createServiceTable(environment),
    links: createLinksService(environment, (url) => [opener, url]),
  }));
  link = await host.connect();
});
afterEach(async () => {
  await host.stop();
  await rm(folder, { recursive: true });
});

test.runIf(hasScripts).each([
  ['https://explorer.example/tx/1?a=$(id)&b=`id`;c', 'https://explorer.example/tx/1?a=$(id)&b=%60id%60;c'],
  [
    'mailto:help@example.org?subject=My "wallet" --help',
    'mailto:help@example.org?subject=My%20%22wallet%22%20--help',
  ],
  [' HTTPS://Example.org', 'https://example.org/'],
])('%s reaches the opener as one word', async (url, word) => {
  await installOpener(0);
  expect(await link.services.links.open(url)).toBe(true);
  expect(await seen()).toBe(word);
});

test.each([
  'file:///etc/passwd',
  'javascript:alert(1)',
  'itms-services://?action=download-manifest',
  '--help',
  '/usr/bin/xterm',
  'mailto:a@example.org?attach=/home/me/.ssh/id_rsa',
])('%s is refused and no program starts', async (url) => {
  // An opener that would succeed is in place, so false can only come from the refusal.
  await installOpener(0);
  expect(await link.services.links.open(url)).toBe(false);
  await expect(seen()).rejects.toThrow('ENOENT');
});

test.runIf(hasScripts)(
  'an address that no app takes is refused; an opener that is missing is an error',
  async () => {
    // An exit code other than 0 means that no app took the address, which gives false. Without the
    // script the start itself fails, and the promise rejects.
    await installOpener(3);
    expect(await link.services.links.open('tel:+123')).toBe(false);
    await rm(opener);
    await expect(link.services.links.open('tel:+123')).rejects.toThrow('Could not start');
  },
);
