/*
 * Carries out the file calls of pages on real files below the data folder. A call's path is
 * resolved to a real one, and an error of the work comes back as a `FileSystemError` with the
 * page's own path. Changes pass through one queue that all sessions share, and each confirms the
 * hold on the folder when its turn comes; reads do neither. Streamed files belong to their
 * session, grow in `unfinished` and join the queue only to be put in place.
 */
import { randomUUID } from 'node:crypto';
import { mkdirSync, rmSync } from 'node:fs';
import { type FileHandle, lstat, mkdir, open, readdir, readFile, rm, stat, unlink } from 'node:fs/promises';
import { dirname, join } from 'node:path';
import { appFolders, notFound, refuseRoot } from '#/platform/files/app_path';
import {
  type FileInfo,
  type FileKind,
  FileSystemError,
  type FolderEntry,
} from '#/platform/files/file_system';
import type { FilesHost } from '#/platform/files/files_host';
import { longestMessage } from '#/platform/wire/wire_codec';
import { Turns } from '#/toolkit/turns';
import type { DataHold, HostEnvironment, HostService, PageSession } from '../services/host_service';
import { type AppPaths, createAppPaths } from './app_paths';
import { moveFile, replaceFile, syncFolder } from './atomic_file';
import { FileWriter, readPiece } from './file_streams';
import { OpenFiles } from './open_files';
import { patiently } from './patiently';

/**
 * A file of exactly this size already waits for its turn; one byte less and it is read at once.
 */
const largeFile = 1024 * 1024;

export function createFilesService({ dataFolder, hold }: HostEnvironment): HostService<FilesHost> {
  const paths = createAppPaths(dataFolder);
  const unfinished = join(dataFolder, 'unfinished');
  // Nothing in these two outlives the process that wrote it.
  for (const folder of [paths.resolve(appFolders.temporary), unfinished]) {
    rmSync(folder, { recursive: true, force: true, maxRetries: 10 });
    // Not recursive, so the data folder has to exist before the service is created.
    mkdirSync(folder, { mode: 0o700 });
  }
  const files = new AppFiles(paths, unfinished, hold);
  return { connect: (session) => files.connect(session), close: () => files.settled() };
}

class AppFiles {
  readonly #paths: AppPaths;
  /** Where files are written until they are whole. */
  readonly #unfinished: string;
  /** Changes take effect in the order in which they were asked for; reads don't wait for them. */
  readonly #changes = new Turns();
  /**
   * A queue of its own, so that a long read holds up no change.
   */
  readonly #largeReads = new Turns();
  readonly #hold: DataHold;
  /** Another host that takes the data over has none of the same names. */
  readonly #names = randomUUID();
  /**
   * Shared by all sessions and only ever raised, so two pages that write at once never get the
   * same temporary path.
   */
  #count = 0;

  constructor(paths: AppPaths, unfinished: string, hold: DataHold) {
    this.#paths = paths;
    this.#unfinished = unfinished;
    this.#hold = hold;
  }

  connect(session: PageSession): FilesHost {
    const readers = new OpenFiles<FileHandle>();
    const writers = new OpenFiles<FileWriter>();
    let isOver = false;
    // The flag comes first, so that large reads still in the queue load nothing more. The wait for
    // the queue comes last, so that the end is complete only when the changes asked for have run.
    session.onEnd(async () => {
      isOver = true;
      await readers.endAll((file) => file.close());
      await writers.endAll((writer) => writer.abort());
      await this.settled();
    });
    return {
      exists: async (path) => (await this.#at(path, readInfo)) !== null,
      info: (path) => this.#at(path, readInfo),
      list: (path) => this.#at(path, listFolder),
      readBytes: (path) => this.#at(path, (real) => this.#readWhole(real, path, () => isOver)),
      writeBytes: (path, bytes) => this.#change(path, (real) => replaceFile(real, bytes, this.#newPath())),
      rename: (from, to) =>
        this.#change(from, async (realFrom) => {
          // These throw a `FileSystemError` with the path they refuse, which passes through
          // unchanged. A bad target is thus not blamed on the source.
          refuseRoot(from);
          refuseRoot(to);
          // A missing source has to fail here, where errors name `from`. Inside the inner `#at` it
          // would be reported as a missing target.
          await lstat(realFrom);
          return this.#at(to, (realTo) => moveFile(realFrom, realTo));
        }),
      delete: (path) =>
        this.#change(path, (real) => deleteDurably(real, (file) => patiently(() => unlink(file)))),
      deleteTree: (path) =>
        this.#change(path, (real) => {
          refuseRoot(path);
          return deleteDurably(real, (tree) => rm(tree, { recursive: true, maxRetries: 10 }));
        }),
      makeFolder: (path) => this.#change(path, makeFolder),

      openRead: (path) =>
        readers.add(
          path,
          this.#at(path, (real) => open(real, 'r')),
        ),
      // The inner `readPiece` is the imported function: a method's name is not in scope in its own
      // body.
      async readPiece(id) {
        const { path, file } = await readers.get(id);
        return translateErrors(path, () => readPiece(file));
      },
      closeRead: async (id) => (await readers.take(id)).file.close(),

      // Outside the queue and without confirming the hold, because nothing that a page can see
      // changes before `finishWrite`.
      openWrite: (path) =>
        writers.add(
          path,
          this.#at(path, () => FileWriter.open(this.#newPath())),
        ),
      async writePiece(id, bytes) {
        const { path, file } = await writers.get(id);
        return translateErrors(path, () => file.write(bytes));
      },
      finishWrite: async (id) => {
        const { path, file } = await writers.take(id);
        try {
          await this.#change(path, (real) => file.finish(real));
        } catch (error) {
          // Otherwise the file would lie in `unfinished` until the next start.
          await file.abort();
          throw error;
        }
      },
      abortWrite: async (id) => (await writers.take(id)).file.abort(),
    };
  }

  settled(): Promise<void> {
    return this.#changes.settled();
  }

  #newPath(): string {
    return join(this.#unfinished, `${this.#names}-${++this.#count}`);
  }

  /** Large files one after the other: many at once would fill the memory before the page has read the first. */
  async #readWhole(real: string, path: string, isOver: () => boolean): Promise<Uint8Array> {
    // The size is looked up first, so that a file too large to send is refused before it takes any
    // memory.
    const { size } = await stat(real);
    if (size > longestMessage) {
      throw new FileSystemError('EFBIG', path, `The file at "${path}" is too large to be read in one piece.`);
    }
    if (size < largeFile) {
      return readFile(real);
    }
    // `isOver` is asked when the turn comes, not when the read was requested. If a page goes away
    // with five large reads waiting, the one under way finishes and the other four answer empty
    // without touching the disk.
    return this.#largeReads.take(async () => (isOver() ? new Uint8Array() : readFile(real)));
  }

  /**
   * The path is resolved inside the callback, so that a refusal by `resolve` is handled like an
   * error of the work.
   */
  async #at<T>(path: string, work: (realPath: string) => Promise<T>): Promise<T> {
    return translateErrors(path, () => work(this.#paths.resolve(path)));
  }

  /**
   * The hold is confirmed within the turn, since a change may have waited long after it was asked
   * for. If that fails, `work` never runs, and the page gets the code of the hold, such as
   * "TakenOver".
   */
  #change<T>(path: string, work: (realPath: string) => Promise<T>): Promise<T> {
    return this.#changes.take(() =>
      this.#at(path, async (real) => {
        await this.#hold.confirm();
        return work(real);
      }),
    );
  }
}

async function translateErrors<T>(path: string, work: () => Promise<T>): Promise<T> {
  try {
    return await work();
  } catch (error) {
    // Already names its path, perhaps another one than this call's, as with the target of a
    // rename.
    if (error instanceof FileSystemError) {
      throw error;
    }
    const { code = 'Failed' } = error as NodeJS.ErrnoException;
    // The system's own message is left out, because it contains the real path.
    throw code === 'ENOENT' ? notFound(path) : new FileSystemError(code, path, `${code} at "${path}"`);
  }
}

/**
 * `stat` follows links, so a link whose target is gone counts as absent.
 */
async function readInfo(path: string): Promise<FileInfo | null> {
  try {
    const found = await stat(path);
    return { kind: kindOf(found), size: found.size, modifiedAt: Math.floor(found.mtimeMs) };
  } catch (error) {
    if (meansAbsent(error)) {
      return null;
    }
    throw error;
  }
}

/** "ENOTDIR": the path leads through a file, so nothing can be there. */
function meansAbsent(error: unknown): boolean {
  return ['ENOENT', 'ENOTDIR'].includes((error as NodeJS.ErrnoException).code ?? '');
}

/**
 * The kinds come with the names and links are not followed: a link is "other" here, while
 * `readInfo` tells what it points to.
 */
async function listFolder(path: string): Promise<FolderEntry[]> {
  const entries = await readdir(path, { withFileTypes: true });
  return entries.map((entry) => ({ name: entry.name, kind: kindOf(entry) }));
}

function kindOf(entry: { isFile(): boolean; isDirectory(): boolean }): FileKind {
  return entry.isFile() ? 'file' : entry.isDirectory() ? 'folder' : 'other';
}

/**
 * The parent folder is synced because the removal of a name is a change to that folder. When
 * nothing was there, there is nothing to sync.
 */
async function deleteDurably(path: string, remove: (path: string) => Promise<void>): Promise<void> {
  try {
    await remove(path);
  } catch (error) {
    if (meansAbsent(error)) {
      return;
    }
    throw error;
  }
  await syncFolder(dirname(path));
}

async function makeFolder(path: string): Promise<void> {
  // Answers the outermost folder it had to make, or undefined when all were there. With only `/d`
  // present, making `/d/a/b` answers `/d/a`: the loop syncs `/d/a` for the name `b`, then `/d` for
  // the name `a`, and stops because `/d` is shorter.
  const firstMade = await mkdir(path, { recursive: true, mode: 0o700 });
  // Every new name becomes durable, from the innermost folder outwards.
  for (let made = path; firstMade && made.length >= firstMade.length; made = dirname(made)) {
    await syncFolder(dirname(made));
  }
}
