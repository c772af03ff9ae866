/*
 * Replaces six synchronous functions of `node:fs` to record file changes as a list of steps, then
 * replays the first of them to build the folder as a power cut might leave it. The constructor
 * starts the recording and `restore` has to end it, as the replacement holds for the whole
 * process. `layOut` tracks contents and names apart: flushing a file settles its bytes, flushing
 * the folder settles its names, and the given `PowerCut` decides about the rest.
 */
import fs from 'node:fs';
import { syncBuiltinESMExports } from 'node:module';
import { basename, join, sep } from 'node:path';

type Change = { readonly at: number; readonly bytes: Buffer } | { readonly length: number };

type Step =
  | { readonly kind: 'create' | 'remove' | 'flush'; readonly path: string }
  | { readonly kind: 'rename'; readonly path: string; readonly to: string }
  | { readonly kind: 'change'; readonly path: string; readonly change: Change };

/**
 * `content` is what was flushed, `pending` what came after. Both maps of names in `layOut` point
 * to the same object, so a flush counts in both.
 */
interface StoredFile {
  content: Buffer;
  pending: Change[];
}

type Names = Map<string, StoredFile>;

/** What the disk had taken in when the power went. Until they are flushed, changes may be lost or reordered. */
export interface PowerCut {
  /**
   * Asked for one unflushed change of a name after the other until it first says no. `keepsChange`
   * is asked for each piece of a write, so gaps can arise.
   */
  readonly keepsName: () => boolean;
  readonly keepsChange: () => boolean;
}

const sector = 512;

/**
 * Records what synchronous code does to the files of one folder, and lays out what would be found there after
 * a power cut at any step. Flushing takes no time meanwhile.
 */
export class RecordedDisk {
  readonly #folder: string;
  readonly #steps: Step[] = [];
  readonly #paths = new Map<number, string>();
  readonly #real = { ...fs };

  constructor(folder: string) {
    this.#folder = folder;
    const note = (step: Step) => {
      // The separator keeps out a neighbour such as `folder-2`. An unknown descriptor has an empty
      // path and is dropped here too.
      if (step.path === folder || step.path.startsWith(folder + sep)) {
        this.#steps.push(step);
      }
    };
    const real = this.#real;
    const path = (file: number) => this.#paths.get(file) ?? '';
    Object.assign(fs, {
      openSync: (opened: string, ...rest: [number, number]) => {
        // Has to be asked before opening, which may create the file.
        const isNew = !real.existsSync(opened);
        const file = real.openSync(opened, ...rest);
        this.#paths.set(file, opened);
        if (isNew) {
          note({ kind: 'create', path: opened });
        }
        return file;
      },
      writeSync: (file: number, from: Uint8Array, start: number, length: number, at: number) => {
        // A copy, since the caller may use its buffer again before `layOut` reads the step.
        const bytes = Buffer.from(from.subarray(start, start + length));
        note({ kind: 'change', path: path(file), change: { at, bytes } });
        return real.writeSync(file, bytes, 0, length, at);
      },
      ftruncateSync: (file: number, length: number) => {
        note({ kind: 'change', path: path(file), change: { length } });
        real.ftruncateSync(file, length);
      },
      fsyncSync: (file: number) => note({ kind: 'flush', path: path(file) }),
      // Node's own removal of a tree comes by here with a buffer.
      unlinkSync: (removed: string | Buffer) => {
        real.unlinkSync(removed);
        note({ kind: 'remove', path: `${removed}` });
      },
      renameSync: (renamed: string, to: string) => {
        real.renameSync(renamed, to);
        note({ kind: 'rename', path: renamed, to });
      },
    });
    // Without this, modules that import `openSync` and the like by name would keep the real ones.
    syncBuiltinESMExports();
  }

  /** The number of steps so far. */
  get length(): number {
    return this.#steps.length;
  }

  restore(): void {
    const { openSync, writeSync, ftruncateSync, fsyncSync, unlinkSync, renameSync } = this.#real;
    Object.assign(fs, { openSync, writeSync, ftruncateSync, fsyncSync, unlinkSync, renameSync });
    syncBuiltinESMExports();
  }

  /** Lays out what is found when the power goes after so many steps. */
  layOut(steps: number, into: string, { keepsName, keepsChange }: PowerCut): void {
    const names: Names = new Map();
    const flushedNames: Names = new Map();
    let pending: Array<(names: Names) => void> = [];
    const changeNames = (change: (names: Names) => void) => {
      change(names);
      pending.push(change);
    };
    for (const step of this.#steps.slice(0, steps)) {
      const file = names.get(step.path) ?? { content: Buffer.alloc(0), pending: [] };
      if (step.kind === 'create') {
        changeNames((all) => all.set(step.path, file));
      } else if (step.kind === 'remove') {
        changeNames((all) => all.delete(step.path));
      } else if (step.kind === 'rename') {
        // The file object goes along, so its unflushed changes move to the new name.
        changeNames((all) => all.delete(step.path) && all.set(step.to, file));
      } else if (step.kind === 'change') {
        file.pending.push(step.change);
      } else if (step.path === this.#folder) {
        for (const change of pending) {
          change(flushedNames);
        }
        pending = [];
      } else {
        // This settles the bytes alone: the name can still be lost until the folder is flushed.
        file.content = apply(file.content, file.pending);
        file.pending = [];
      }
    }
    // Names change in order, so the first one lost takes the later ones with it.
    while (pending.length > 0 && keepsName()) {
      pending.shift()?.(flushedNames);
    }
    this.#real.rmSync(into, { recursive: true, force: true });
    this.#real.mkdirSync(into);
    for (const [path, { content, pending }] of flushedNames) {
      const kept = pending.flatMap(inSectors).filter(keepsChange);
      this.#real.writeFileSync(join(into, basename(path)), apply(content, kept));
    }
  }
}

/**
 * Cuts a write into pieces of 512 bytes, counted from its own start: 1,200 bytes at 4,096 become
 * pieces at 4,096, 4,608 and 5,120, the last with 176. A change of length stays whole.
 */
function inSectors(change: Change): Change[] {
  if ('length' in change) {
    return [change];
  }
  const parts: Change[] = [];
  for (let start = 0; start < change.bytes.length; start += sector) {
    parts.push({ at: Number(change.at) + start, bytes: change.bytes.subarray(start, start + sector) });
  }
  return parts;
}

function apply(content: Buffer, changes: readonly Change[]): Buffer {
  let result = Buffer.from(content);
  for (const change of changes) {
    const length =
      'length' in change ? change.length : Math.max(result.length, Number(change.at) + change.bytes.length);
    if (length !== result.length) {
      // Cuts off or fills up with zeros: 2 bytes written at 5 into a file of 3 give a length of 7,
      // with zeros at 3 and 4.
      result = Buffer.concat([result, Buffer.alloc(Math.max(0, length - result.length))], length);
    }
    if ('bytes' in change) {
      change.bytes.copy(result, Number(change.at));
    }
  }
  return result;
}
