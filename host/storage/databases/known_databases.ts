import { join } from 'node:path';
import { Turns } from '#/toolkit/turns';
import type { HostEnvironment } from '../../services/host_service';
import { EntryFile } from '../entry_file';

/** Tells a database whose file is gone from one that never was. Kept apart from them, so that it stays when they go. */
export class KnownDatabases {
  readonly #file: EntryFile<true>;
  readonly #log: HostEnvironment['log'];
  readonly #turns = new Turns();

  constructor(environment: HostEnvironment) {
    this.#file = new EntryFile(join(environment.dataFolder, 'databases.entries'), environment);
    this.#log = environment.log;
  }

  /** Answers whether it was known before. */
  add(path: string): Promise<boolean> {
    return this.#change((known) => {
      const wasKnown = known.has(path);
      known.set(path, true);
      return wasKnown;
    });
  }

  async remove(path: string): Promise<void> {
    await this.#change((known) => known.delete(path));
  }

  /** Nobody is refused a database because of trouble here. */
  #change(change: (known: Map<string, true>) => boolean): Promise<boolean> {
    return this.#turns.take(async () => {
      try {
        const known = await this.#file.load();
        const { size } = known;
        const result = change(known);
        if (known.size !== size) {
          await this.#file.save(known);
        }
        return result;
      } catch (error) {
        this.#log.warn(`Databases: it can not be told which ones there are: ${error}`);
        if ((error as NodeJS.ErrnoException).code === 'Damaged') {
          await this.#file.setAside();
        }
        return false;
      }
    });
  }
}
