import { randomUUID } from 'node:crypto';
import { readFileSync, readlinkSync } from 'node:fs';
import { open, rm } from 'node:fs/promises';
import { hostname } from 'node:os';
import { join } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import { Turns } from '#/toolkit/turns';
import type { DataHold, HostLog } from '../services/host_service';
import { changeUse, type FolderUse, readUse, useFile } from './folder_use';
import { patiently } from './patiently';

export interface HoldOptions {
  /** Another one than this process is in, for tests. */
  readonly place?: string;
  readonly beatEveryMs?: number;
  /** A holder in another place that gave no beat for so long has died. */
  readonly runsOutAfterMs?: number;
}

/** So long a check is good for what is written next: a burst needs one. */
const checkHoldsMs = 200;

/**
 * This host's entry in the data folder itself, for those whom no lock of this machine reaches: containers with a
 * network of their own, and other computers. Whoever wrote it last has the folder.
 */
export class FolderHold implements DataHold {
  readonly #lost = Promise.withResolvers<void>();
  readonly #folder: string;
  readonly #log: HostLog;
  readonly #beats: NodeJS.Timeout;
  readonly #checks = new Turns();
  #use: FolderUse;
  #beat = 0;
  #isLost = false;
  #hasTrouble = false;
  /** By two clocks, because one of them may stand still while the machine sleeps. */
  #checkedAt: readonly [running: number, wall: number] = [Number.NEGATIVE_INFINITY, 0];

  private constructor(folder: string, use: FolderUse, log: HostLog, beatEveryMs: number) {
    this.#folder = folder;
    this.#use = use;
    this.#log = log;
    this.#beats = setInterval(() => void this.#renew(), beatEveryMs);
    this.#beats.unref();
  }

  /** Null when a host in another place has it. One in the same place is kept out before, by its lock. */
  static async take(
    folder: string,
    log: HostLog,
    { place = networkPlace(), beatEveryMs = 3_000, runsOutAfterMs = 12_000 }: HoldOptions = {},
  ): Promise<FolderHold | null> {
    const last = await readUse(folder);
    const mayLive = last !== null && !last.ended && last.place !== place;
    if (mayLive && !(await hasRunOut(folder, last, runsOutAfterMs, log))) {
      return null;
    }
    const use: FolderUse = {
      id: randomUUID(),
      place,
      computer: hostname(),
      pid: process.pid,
      since: Date.now(),
      port: last?.port ?? null,
      beat: 0,
      ended: false,
    };
    await changeUse(folder, () => use, { create: true });
    return new FolderHold(folder, use, log, beatEveryMs);
  }

  get lost(): Promise<void> {
    return this.#lost.promise;
  }

  /** Where a host listened last. */
  get port(): number | null {
    return this.#use.port;
  }

  async confirm(): Promise<void> {
    if (!this.#isChecked()) {
      await this.#checks.take(async () => {
        if (!this.#isChecked()) {
          await this.#check();
        }
      });
    }
    if (this.#isLost) {
      throw Object.assign(new Error('The wallet was opened elsewhere, over the same data.'), {
        code: 'TakenOver',
      });
    }
  }

  notePort(port: number): Promise<void> {
    this.#use = { ...this.#use, port };
    return this.#renew();
  }

  /** Whoever comes next need not wait. */
  release(): Promise<void> {
    clearInterval(this.#beats);
    this.#use = { ...this.#use, ended: true };
    return this.#renew();
  }

  #isChecked(): boolean {
    const [running, wall] = this.#checkedAt;
    return this.#isLost || Math.max(performance.now() - running, Math.abs(Date.now() - wall)) < checkHoldsMs;
  }

  async #renew(): Promise<void> {
    try {
      await this.#checks.take(() => this.#check());
      this.#hasTrouble = false;
    } catch (error) {
      if (!this.#hasTrouble) {
        this.#log.warn(`Host: ${(error as Error).message}`);
      }
      this.#hasTrouble = true;
    }
  }

  /** Looks whether the entry is still its own, and renews it. */
  async #check(): Promise<void> {
    const now = [performance.now(), Date.now()] as const;
    this.#beat += 1;
    const next = { ...this.#use, beat: this.#beat };
    let isOwn = false;
    try {
      await changeUse(this.#folder, (found) => {
        isOwn = !this.#isLost && (found === null || found.id === next.id);
        return isOwn ? next : null;
      });
    } catch (error) {
      // Some disks take no change at all when they are full, and then nobody else can take the folder over either.
      if (!isOwn) {
        const { code, message } = error as NodeJS.ErrnoException;
        // "Not found" would be taken for what the page asked about.
        throw Object.assign(new Error(`The data folder is out of reach: ${message}`), {
          code: code === 'ENOENT' ? 'OutOfReach' : code,
        });
      }
    }
    this.#checkedAt = now;
    if (!isOwn) {
      this.#isLost = true;
      clearInterval(this.#beats);
      this.#lost.resolve();
    }
  }
}

/** Two processes in the same place can't both have the lock of one folder. */
function networkPlace(): string {
  if (process.platform !== 'linux') {
    return hostname();
  }
  const boot = readFileSync('/proc/sys/kernel/random/boot_id', 'utf8').trim();
  return `${hostname()} ${boot} ${readlinkSync('/proc/self/ns/net')}`;
}

async function hasRunOut(folder: string, last: FolderUse, limitMs: number, log: HostLog): Promise<boolean> {
  const age = await ageOfLastBeat(folder);
  if (age >= limitMs) {
    return true;
  }
  log.info(`The wallet was open on ${last.computer}. Looking whether it still is …`);
  const end = performance.now() + limitMs - Math.max(age, 0);
  while (performance.now() < end) {
    await wait(limitMs / 50);
    const use = await readUse(folder);
    if (use?.id !== last.id || use.beat !== last.beat) {
      return use?.ended ?? true;
    }
  }
  return true;
}

/** By the clock of the disk, which may be another computer's. */
async function ageOfLastBeat(folder: string): Promise<number> {
  const path = join(folder, `${useFile}.now`);
  const [probe, entry] = [await open(path, 'w', 0o600), await open(join(folder, useFile))];
  try {
    return (await probe.stat()).mtimeMs - (await entry.stat()).mtimeMs;
  } finally {
    await probe.close();
    await entry.close();
    await patiently(() => rm(path, { force: true }));
  }
}
