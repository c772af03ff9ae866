import {
  mkdirSync,
  mkdtempSync,
  realpathSync,
  renameSync,
  rmSync,
  statSync,
  symlinkSync,
  writeFileSync,
} from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { makeAppFolders } from './app_folders';
import { type AppPaths, createAppPaths } from './app_paths';

let outside: string;
let dataFolder: string;
let paths: AppPaths;

beforeEach(() => {
  outside = realpathSync(mkdtempSync(join(tmpdir(), 'wallet-paths-')));
  dataFolder = join(outside, 'data');
  makeAppFolders(dataFolder);
  paths = createAppPaths(dataFolder);
});
afterEach(() => rmSync(outside, { recursive: true }));

it('maps paths of files that exist and of files to come', () => {
  expect(paths.resolve('/support')).toBe(join(dataFolder, 'support'));
  expect(paths.resolve('/databases/new/wallet.db')).toBe(join(dataFolder, 'databases/new/wallet.db'));
  if (process.platform !== 'win32') {
    expect(statSync(join(dataFolder, 'support')).mode & 0o777).toBe(0o700);
  }
});

it('finds nothing absent while the data folder is gone', () => {
  renameSync(dataFolder, `${dataFolder}-away`);
  expect(() => paths.resolve('/support/contacts.json')).toThrow(
    expect.objectContaining({ code: 'OutOfReach' }),
  );
});

it.each([
  '',
  '/',
  'support/a',
  '/secrets.entries',
  '/support/../secrets.entries',
  '/support/..',
  '/support/./a',
  '/support//a',
  '/support/a/',
  '/support/a\0.txt',
  '//support/a',
])('refuses %j', (path) => {
  expect(() => paths.resolve(path)).toThrow(expect.objectContaining({ code: 'OutsideAppFolders', path }));
});

it.skipIf(process.platform === 'win32')(
  'refuses links that lead out, whether or not something is there yet',
  () => {
    const support = join(dataFolder, 'support');
    mkdirSync(join(support, 'real'));
    writeFileSync(join(outside, 'file'), '');
    const links = {
      out: outside,
      'out-file': join(outside, 'file'),
      dangling: join(outside, 'to-come'),
      loop: 'loop',
    };
    for (const [name, target] of Object.entries({ ...links, sibling: '../databases', inner: 'real' })) {
      symlinkSync(target, join(support, name));
    }
    for (const name of [...Object.keys(links), 'out/file', 'out/to-come', 'dangling/a', 'sibling/app.db']) {
      expect(() => paths.resolve(`/support/${name}`), name).toThrow(/leads out/);
    }
    expect(paths.resolve('/support/inner/a')).toBe(join(support, 'inner/a'));
  },
);
