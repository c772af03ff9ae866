import { createHash, randomUUID } from 'node:crypto';
import { readFile, rm } from 'node:fs/promises';
import { basename } from 'node:path';
import type { HostEnvironment } from '../services/host_service';
import { moveFile, writeDurably } from './atomic_file';

/**
 * Named values that must not get lost, in two equal files: when one is damaged, missing or older, the other has all
 * that was ever acknowledged. What this process has seen there is never forgotten, whatever becomes of the files: a disk
 * that is gone for a moment would look as if there were none. The caller makes one call at a time.
 */
export class EntryFile<Value> {
  readonly #paths: readonly string[];
  readonly #log: HostEnvironment['log'];
  readonly #hold: HostEnvironment['hold'];
  #version = firstVersion();
  /** What the files held when they were last read or written. */
  #known: string | null = null;

  constructor(path: string, { log, hold }: Pick<HostEnvironment, 'log' | 'hold'>) {
    this.#paths = [path, `${path}.copy`];
    this.#log = log;
    this.#hold = hold;
  }

  /** Empty only when there is no file. Rejects with the code "Damaged" when there is one, but none is whole. */
  async load(): Promise<Map<string, Value>> {
    const files = await Promise.all(this.#paths.map(readFound));
    const texts = [...files.map(({ json }) => json), this.#known].filter((json) => json !== null);
    const content = unite(texts.map(parse<Value>));
    if (!content) {
      if (files.some(({ state }) => state === 'damaged')) {
        throw Object.assign(new Error(`${this.#paths.join(' and ')} are damaged`), { code: 'Damaged' });
      }
      this.#version = firstVersion();
      return new Map();
    }
    for (const { path, state } of files.filter(({ state }) => state !== 'whole')) {
      this.#log.warn(`Storage: ${basename(path)} is ${state}. It is written anew.`);
    }
    const entries = new Map(content.entries);
    this.#version = { line: content.line, saves: content.saves };
    this.#known = toJson(content, entries);
    // They also differ after a crash between the two renames of a save.
    if (files.some(({ json }) => json !== this.#known)) {
      await this.save(entries).catch((error) => this.#log.warn(`Storage: could not write it: ${error}`));
    }
    return entries;
  }

  /** Moves damaged files out of the way, to where a person finds them. The next `load` is empty. */
  async setAside(): Promise<void> {
    await this.#hold.confirm();
    for (const path of this.#paths) {
      await moveFile(path, `${path}.damaged`).catch((error: NodeJS.ErrnoException) => {
        if (error.code !== 'ENOENT') {
          throw error;
        }
      });
    }
  }

  /** Resolves when the entries are durable. A full disk changes neither file. */
  async save(entries: ReadonlyMap<string, Value>): Promise<void> {
    // Counted also when it fails, because it may have got through in part.
    const { line, saves } = this.#version;
    this.#version = { line, saves: saves + 1 };
    const json = toJson(this.#version, entries);
    const bytes = Buffer.from(`${digest(json)}\n${json}`);
    await this.#hold.confirm();
    try {
      for (const path of this.#paths) {
        await writeDurably(`${path}.tmp`, bytes);
      }
      await this.#hold.confirm();
      for (const path of this.#paths) {
        await moveFile(`${path}.tmp`, path);
      }
      this.#known = json;
    } catch (error) {
      for (const path of this.#paths) {
        // The first failure is the one to report.
        await rm(`${path}.tmp`, { force: true }).catch(() => {});
      }
      throw error;
    }
  }
}

/** Which of two files is newer. Their dates don't tell once somebody has copied them. */
interface Version {
  /** Another one each time that there was no file to go on from. */
  readonly line: string;
  readonly saves: number;
}

interface Content<Value> extends Version {
  readonly entries: Array<[string, Value]>;
}

interface FoundFile {
  readonly path: string;
  readonly state: 'whole' | 'missing' | 'damaged';
  /** Null unless it is whole. */
  readonly json: string | null;
}

function firstVersion(): Version {
  return { line: randomUUID(), saves: 0 };
}

/** Trouble that says nothing about the content, such as a lack of rights, is an error. */
async function readFound(path: string): Promise<FoundFile> {
  try {
    const [expected, json = ''] = (await readFile(path, 'utf8')).split('\n');
    return expected === digest(json)
      ? { path, state: 'whole', json }
      : { path, state: 'damaged', json: null };
  } catch (error) {
    const { code } = error as NodeJS.ErrnoException;
    if (code === 'ENOENT' || code === 'EIO') {
      return { path, state: code === 'ENOENT' ? 'missing' : 'damaged', json: null };
    }
    throw error;
  }
}

function toJson<Value>({ line, saves }: Version, entries: ReadonlyMap<string, Value>): string {
  return JSON.stringify({ line, saves, entries: [...entries] } satisfies Content<Value>);
}

/** The files of earlier versions of the app hold the entries alone. */
function parse<Value>(json: string): Content<Value> {
  const stored = JSON.parse(json) as Content<Value> | Content<Value>['entries'];
  return Array.isArray(stored) ? { line: '', saves: 0, entries: stored } : stored;
}

/**
 * The newest of them. One of another line was put back after both files had been gone and new ones begun: then each has
 * what the other has not. Whoever puts a file back puts it over the first one, so the last one is the app's own.
 */
function unite<Value>(contents: readonly Content<Value>[]): Content<Value> | null {
  const line = contents.at(-1)?.line;
  const [newest] = contents.filter((content) => content.line === line).toSorted((a, b) => b.saves - a.saves);
  if (!newest) {
    return null;
  }
  const names = new Set(newest.entries.map(([name]) => name));
  const others = contents.filter((other) => other.line !== line).flatMap(({ entries }) => entries);
  return { ...newest, entries: [...newest.entries, ...others.filter(([name]) => !names.has(name))] };
}

function digest(json: string): string {
  return createHash('sha256').update(json).digest('hex');
}
