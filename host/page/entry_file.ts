import { createHash } from 'node:crypto';
import { readFile, rm } from 'node:fs/promises';
import { basename } from 'node:path';
import type { HostEnvironment } from '../services/host_service';
import { moveFile, writeDurably } from '../storage/atomic_file';

/**
 * Named values that must not get lost, in two equal files: when one is damaged or missing, the other has all
 * that was ever acknowledged, and nothing older. The caller makes one call at a time.
 */
export class EntryFile<Value> {
  readonly #paths: readonly string[];
  readonly #log: HostEnvironment['log'];
  readonly #hold: HostEnvironment['hold'];

  constructor(path: string, { log, hold }: Pick<HostEnvironment, 'log' | 'hold'>) {
    this.#paths = [path, `${path}.copy`];
    this.#log = log;
    this.#hold = hold;
  }

  /** Empty only when there is no file. Rejects with the code "Damaged" when there is one, but none is whole. */
  async load(): Promise<Map<string, Value>> {
    const contents = await Promise.all(this.#paths.map(readContent));
    const whole = contents.find(({ state }) => state === 'whole');
    if (!whole) {
      if (contents.some(({ state }) => state === 'damaged')) {
        throw Object.assign(new Error(`${this.#paths.join(' and ')} are damaged`), { code: 'Damaged' });
      }
      return new Map();
    }
    const entries = new Map(JSON.parse(whole.json) as Array<[string, Value]>);
    for (const { path, state } of contents.filter(({ state }) => state !== 'whole')) {
      this.#log.warn(`Storage: ${basename(path)} is ${state}. It is written anew from its twin.`);
    }
    // They also differ after a crash between the two renames of a save.
    if (contents.some(({ json }) => json !== whole.json)) {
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
    const json = JSON.stringify([...entries]);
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
    } catch (error) {
      for (const path of this.#paths) {
        // The first failure is the one to report.
        await rm(`${path}.tmp`, { force: true }).catch(() => {});
      }
      throw error;
    }
  }
}

interface Content {
  readonly path: string;
  readonly state: 'whole' | 'missing' | 'damaged';
  readonly json: string;
}

/** Trouble that says nothing about the content, such as a lack of rights, is an error. */
async function readContent(path: string): Promise<Content> {
  try {
    const [expected, json = ''] = (await readFile(path, 'utf8')).split('\n');
    return expected === digest(json) ? { path, state: 'whole', json } : { path, state: 'damaged', json: '' };
  } catch (error) {
    const { code } = error as NodeJS.ErrnoException;
    if (code === 'ENOENT' || code === 'EIO') {
      return { path, state: code === 'ENOENT' ? 'missing' : 'damaged', json: '' };
    }
    throw error;
  }
}

function digest(json: string): string {
  return createHash('sha256').update(json).digest('hex');
}
