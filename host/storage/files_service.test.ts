/*
 * Runs the same cases against the real host and against the fake, so that the two can't drift
 * apart unnoticed in what they accept, refuse and answer. The tests after the shared block need
 * the real host alone: they look at the order of changes, at files a page left open, at modes on
 * disk and at a restart. Each of them starts its own host through `startHost`, and the hook below
 * stops it when the test ends.
 */
import { existsSync, readdirSync, statSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { afterEach, describe, expect, it } from 'vitest';
import { FakeFileSystem } from '#/platform/files/fake_file_system';
import type { FileSystem } from '#/platform/files/file_system';
import { HostFileSystem } from '#/platform/files/host_file_system';
import type { HostServiceTable } from '../services/host_service';
import { type LocalHost, startLocalHost } from '../testing/local_host';
import { createFilesService } from './files_service';

/**
 * Kept outside the tests so that the hook can stop a host even when its test failed halfway. It
 * stays null while the fake is tested.
 */
let host: LocalHost | null = null;

async function startHost(): Promise<LocalHost> {
  // The table holds the files service alone and the cast hides that, so a test here can't call
  // another service.
  host = await startLocalHost(
    (environment) => ({ files: createFilesService(environment) }) as HostServiceTable,
  );
  return host;
}

afterEach(async () => {
  await host?.stop();
  host = null;
});

/**
 * Leaves the pieces apart, because one test checks their sizes as well as their content.
 */
async function readAll(files: FileSystem, path: string): Promise<Uint8Array[]> {
  const pieces: Uint8Array[] = [];
  for await (const piece of files.openRead(path)) {
    pieces.push(piece);
  }
  return pieces;
}

describe.each([
  ['the host', async () => new HostFileSystem(await (await startHost()).connect())],
  ['the fake', async () => new FakeFileSystem()],
])('files of %s', (_, open) => {
  it('writes, replaces, moves, lists and deletes', async () => {
    const files: FileSystem = await open();
    await files.makeFolder('/support/profiles/a');
    await files.writeText('/support/profiles/a/contacts.json', 'old');
    // Umlauts and the check mark take more than one byte each in UTF-8, so this also covers
    // encoding and decoding.
    await files.writeText('/support/profiles/a/contacts.json', 'Grüße ✓');
    await files.writeText('/support/wallet', 'cache');
    await files.writeText('/support/wallet.corrupt', 'older');
    // The target exists already. A rename replaces it: afterwards it holds "cache", which is 5
    // bytes long.
    await files.rename('/support/wallet', '/support/wallet.corrupt');

    expect(await files.readText('/support/profiles/a/contacts.json')).toBe('Grüße ✓');
    expect(await files.readText('/support/wallet.corrupt')).toBe('cache');
    expect(await files.info('/support/wallet.corrupt')).toMatchObject({ kind: 'file', size: 5 });
    // Compared as sets, because a listing promises no order.
    expect(new Set(await files.list('/support'))).toEqual(
      new Set([
        { name: 'profiles', kind: 'folder' },
        { name: 'wallet.corrupt', kind: 'file' },
      ]),
    );

    await files.rename('/support/profiles', '/support/moved');
    expect(await files.exists('/support/moved/a/contacts.json')).toBe(true);
    await files.deleteTree('/support/moved');
    await files.delete('/support/wallet.corrupt');
    // Deleting what is already gone succeeds.
    await files.delete('/support/wallet.corrupt');
    expect(await files.list('/support')).toEqual([]);
  });

  it('names each refusal', async () => {
    const files: FileSystem = await open();
    await files.makeFolder('/support/folder/inner');
    // Neither byte can occur in UTF-8, so this file can be read as bytes but not as text.
    await files.writeBytes('/support/file', new Uint8Array([0xff, 0xfe]));
    // The expected code, the path that the error has to name, and the attempt. A rename has two
    // paths, and the error names the one at fault: the source when it is missing, the target when
    // that is refused. Systems differ in how they refuse to treat a folder as a file, hence the
    // patterns.
    const cases: Array<[string | RegExp, string, () => Promise<unknown>]> = [
      ['NotFound', '/support/none', () => files.readText('/support/none')],
      ['NotFound', '/support/none', () => files.rename('/support/none', '/support/new')],
      ['NotFound', '/support/none', () => files.list('/support/none')],
      ['NotFound', '/support/none', () => readAll(files, '/support/none')],
      ['BadEncoding', '/support/file', () => files.readText('/support/file')],
      ['ENOTDIR', '/support/file', () => files.list('/support/file')],
      [/EISDIR|EPERM/, '/support/folder', () => files.delete('/support/folder')],
      [/EISDIR|EPERM/, '/support/folder', () => files.writeText('/support/folder', '')],
      ['EEXIST', '/support/file', () => files.makeFolder('/support/file')],
      ['OutsideAppFolders', '/etc/passwd', () => files.readText('/etc/passwd')],
      ['OutsideAppFolders', '/support/../x', () => files.rename('/support/file', '/support/../x')],
      ['OutsideAppFolders', '/support', () => files.deleteTree('/support')],
      ['OutsideAppFolders', '/databases', () => files.rename('/support/folder', '/databases')],
    ];
    // One after the other over the same files, so a refused attempt must also change nothing:
    // later cases still count on the file and the folder.
    for (const [code, path, attempt] of cases) {
      await expect(attempt(), `${code} ${path}`).rejects.toMatchObject({
        name: 'FileSystemError',
        code: expect.stringMatching(code),
        path,
      });
    }
    // Writing a file doesn't make the folders above it.
    await expect(files.writeText('/support/none/file', '')).rejects.toMatchObject({ code: 'NotFound' });
    expect(await files.exists('/support/none')).toBe(false);
    // A path that leads through a file, or through a folder that isn't there, counts as absent:
    // `exists` answers false and deleting succeeds.
    expect(await files.exists('/support/file/inside')).toBe(false);
    await files.delete('/support/file/inside');
    await files.deleteTree('/support/none/inside');
  });

  it('puts a streamed file in place only when it is complete', async () => {
    const files: FileSystem = await open();
    await files.writeText('/support/params', 'old');
    // The pattern repeats every 251 bytes, and a piece of 524,288 bytes is 2,088 repeats and 200
    // bytes more. Pieces that were lost or swapped would therefore show in the comparison at the
    // end.
    const bytes = Uint8Array.from({ length: 5_000_000 }, (_, index) => index % 251);

    const dropped = await files.openWrite('/support/params');
    await dropped.write(bytes);
    await dropped.abort();
    expect(await files.readText('/support/params')).toBe('old');

    const sink = await files.openWrite('/support/params');
    await sink.write(bytes);
    await sink.write(bytes.subarray(0, 3));
    // Everything has been written by now, yet readers see the old file until `close`.
    expect(await files.readText('/support/params')).toBe('old');
    await sink.close();
    // After a successful end this must do nothing, or it would take the finished file away.
    await sink.abort();

    const pieces = await readAll(files, '/support/params');
    expect(Math.max(...pieces.map((piece) => piece.length))).toBeLessThan(1_000_000);
    expect(Buffer.concat(pieces).equals(Buffer.concat([bytes, bytes.subarray(0, 3)]))).toBe(true);
  });
});

it('lets changes take effect in the order in which they were asked for', async () => {
  const files = new HostFileSystem(await (await startHost()).connect());
  // None of the three is awaited before the next is asked for. Without a queue the small write
  // could overtake the large one, and the rename could come before either.
  const big = files.writeBytes('/support/a', new Uint8Array(8_000_000));
  const small = files.writeText('/support/a', 'last');
  const moved = files.rename('/support/a', '/support/b');
  await Promise.all([big, small, moved]);
  expect(await files.readText('/support/b')).toBe('last');
  expect(await files.exists('/support/a')).toBe(false);
});

it('drops what a page held open, and keeps files to their owner', async () => {
  const { connect, dataFolder } = await startHost();
  const files = new HostFileSystem(await connect());
  await files.writeText('/support/read', 'x'.repeat(2_000_000));
  // The iterator is driven by hand to stop after one piece. The file is longer than that, so the
  // host still has it open when the next page connects.
  const reading = files.openRead('/support/read')[Symbol.asyncIterator]();
  await reading.next();
  const sink = await files.openWrite('/support/written');
  await sink.write(new Uint8Array(10));
  expect(readdirSync(join(dataFolder, 'unfinished'))).toHaveLength(1);

  // A new connection ends the session before it, and that has to be complete once `connect`
  // resolves: the checks below don't wait.
  const next = new HostFileSystem(await connect());
  expect(readdirSync(join(dataFolder, 'unfinished'))).toEqual([]);
  expect(await next.exists('/support/written')).toBe(false);
  if (process.platform !== 'win32') {
    expect(statSync(join(dataFolder, 'support/read')).mode & 0o777).toBe(0o600);
  }
});

it('starts with an empty temporary folder', async () => {
  const { connect, restart, dataFolder } = await startHost();
  const files = new HostFileSystem(await connect());
  await files.makeFolder('/temporary/seed');
  await files.writeText('/temporary/seed/capture', 'words');
  // Put there behind the host's back, so no open writer knows of it and only the start can remove
  // it.
  writeFileSync(join(dataFolder, 'unfinished/7'), 'left by a crash');
  await restart();
  expect(existsSync(join(dataFolder, 'unfinished/7'))).toBe(false);
  // An empty list, not "NotFound": the folder itself is made again.
  expect(await new HostFileSystem(await connect()).list('/temporary')).toEqual([]);
});
