import { availableParallelism } from 'node:os';
import { dirname, join } from 'node:path';
import { Worker } from 'node:worker_threads';
import { HttpFailure } from '#/platform/http/http_client';
import { withTimeLimit } from '#/toolkit/timers';
import { ChildCalls } from '../../children/child_calls';
import { threadPort } from '../../children/thread_port';
import { lookahead } from './address_range';
import { nothingNew, okMember } from './daemon_answers';
import { blocksPath, hashesPath } from './daemon_paths';
import type { DaemonAnswer, DaemonPost } from './daemon_post';
import type { FinderFunctions, Findings } from './finder_thread';
import { blockAt, previousHashIn, shortImage, transactionAt } from './read_blocks';
import { MessageReader, messageOf, numberMember, sectionsMember, textMember } from './storage_message';
import { thinBlocks } from './thin_blocks';

/** Near its end the chain may still change, and the wallet reads every block itself. */
const tail = 20;
/** How many parts of the chain are looked through, or wait for the wallet. */
const partsAhead = 3;
/** No more is asked for while those that are there take so many bytes. */
const largestAhead = 48 * 1024 * 1024;
/** The library passes over no fewer. */
const shortestLeap = 5;
/** The wallet learns how far it is that often, and whoever waits for its threads doesn't wait longer. */
const longestPartMs = 1_500;
/** Far more than the slowest machine takes. */
const longestSilenceMs = 3 * 60_000;
/** The first part of a chain tells how fast the threads are there. */
const firstPart = 100;
const shortestPart = 20;
/** Each takes some 30 MB. */
const mostThreads = 8;
const hashLength = 32;
/** A wallet asks for blocks from one of these on at first, so that no daemon knows it again by where it stopped. */
const blocksToRound = 1024;
const genesis = Buffer.from('418015bb9ae982a1975da7d79277c2705727a56894ba0fb246adaabb1f4632e3', 'hex');

/** The wallet passes over all blocks before `from`, and reads those before `to`. */
export interface Stop {
  readonly from: number;
  readonly to: number;
  /** The highest number of an address that is paid up to there, or soon after. */
  readonly address: number;
}

export interface WatchedWallet {
  readonly viewKey: string;
  readonly publicSpendKey: string;
  /** How many addresses it has. */
  readonly addresses: number;
}

/**
 * Blocks of a daemon's answer. The first is the last before those that count, and the last only tells the hash of the one
 * before.
 */
interface Outline {
  readonly start: number;
  readonly currentHeight: number;
  readonly answer: Uint8Array;
  /** Where each block begins. */
  readonly blocksAt: readonly number[];
  /** Where what the daemon says of each block's outputs begins. */
  readonly indicesAt: readonly number[];
  /** From that of the block before `start` on. */
  readonly hashes: Buffer;
}

/** As much as is looked through at once. */
interface Part extends Outline {
  readonly end: number;
  /** What is left of the answer. */
  readonly rest: Outline | null;
  readonly findings: Promise<readonly Findings[]>;
}

/** The part that the wallet is led through. */
interface CurrentPart extends Part {
  readonly found: readonly Findings[];
  /** Heights of blocks with something of the wallet, and the transactions there that it has to read. */
  readonly concerning: Map<number, Set<number>>;
}

/**
 * Reads the chain ahead of a wallet on all cores, and tells it which blocks it has to read. Over the others it passes by
 * their hashes, as the library does before a restore height. What it asks on that way is answered from here.
 */
export class BlockFinder {
  readonly #ask: DaemonPost;
  readonly #wallet: WatchedWallet;
  readonly #workers: readonly Worker[];
  readonly #threads: readonly ChildCalls[];
  /** Of all coins of the wallet, by their first six bytes. */
  readonly #keyImages = new Set<number>();
  readonly #ready: Promise<unknown>;
  /** Those that the wallet has not come to. */
  readonly #parts: Part[] = [];
  #loading: Promise<void> | null = null;
  #last: Part | null = null;
  /** How many blocks the threads look through at once. */
  #partLength = firstPart;
  /** When they were done with the last part. */
  #doneAt = 0;
  /** The rest is for the wallet. */
  #isAtEnd = false;
  #start: number;
  #current: CurrentPart | null = null;
  #stop: Stop | null = null;
  #hasMet = false;

  /** `height`: of the first block that the wallet lacks. */
  constructor(ask: DaemonPost, wallet: WatchedWallet, height: number) {
    this.#ask = ask;
    this.#wallet = wallet;
    this.#start = Math.max(1, height - (height % blocksToRound));
    const threadModule = join(dirname(process.argv[1] ?? ''), 'finder_thread.js');
    const options = {
      env: {},
      execArgv: [],
      workerData: Buffer.from(wallet.viewKey, 'hex'),
      // Else each would let its garbage grow for long.
      resourceLimits: { maxYoungGenerationSizeMb: 4, maxOldGenerationSizeMb: 128 },
    };
    // The app stays smooth with one core left to it.
    const count = Math.min(mostThreads, Math.max(1, availableParallelism() - 1));
    this.#workers = Array.from({ length: count }, () => new Worker(threadModule, options));
    this.#threads = this.#workers.map((worker) => {
      const thread = new ChildCalls(threadPort(worker));
      worker.on('error', (error) => thread.end(() => error));
      worker.on('exit', () => thread.end(() => new Error('A thread that looks for blocks has ended.')));
      return thread;
    });
    this.#ready = this.#watch();
    this.#ready.catch(() => {});
    this.#readAhead();
  }

  /** Whether it can lead a wallet with so many addresses on from there. */
  fits(height: number, addresses: number): boolean {
    return this.#start <= height && addresses <= this.#wallet.addresses;
  }

  /** Coins of the wallet, so that it hears when they are spent. */
  learn(keyImages: readonly string[]): void {
    const images = new Set(keyImages.map((hex) => shortImage(Buffer.from(hex, 'hex'))));
    for (const image of images) {
      this.#keyImages.add(image);
    }
    if (this.#current && images.size > 0) {
      addSpends(this.#current, images);
    }
  }

  /**
   * Null: the rest is for the wallet itself. At the first stop it reads a single block, and shows that its chain is the one
   * that is looked through. Only the hashes before that come from the daemon.
   */
  async next(height: number): Promise<Stop | null> {
    this.#hasMet ||= this.#stop !== null && height >= this.#stop.to;
    this.#stop = null;
    const part = await this.#goTo(height);
    if (!part) {
      return null;
    }
    const stop = this.#hasMet ? stopIn(part, height) : { from: height, to: height + 1 };
    this.#stop = { ...stop, address: Math.max(...part.found.map(({ address }) => address)) };
    return this.#stop;
  }

  /** Answers what the library asks on its way to the last stop. Null: that is for the daemon. */
  answer(path: string, request: Uint8Array): DaemonAnswer | null {
    const body = this.#bodyFor(path, request);
    return body && { status: 200, body };
  }

  #bodyFor(path: string, request: Uint8Array): Uint8Array | null {
    const part = this.#current;
    const stop = this.#stop;
    if (!part || !stop || (path !== blocksPath && path !== hashesPath)) {
      return null;
    }
    let place = placeIn(part.hashes, request);
    if (!this.#hasMet) {
      if (path === hashesPath) {
        return null;
      }
      // At first it asks from an older block on than it has. When it has another there, it fails.
      place = Math.max(place, stop.from - part.start);
    } else if (place < 0) {
      return nothingNew;
    }
    const height = part.start - 1 + place;
    const shared = [numberMember('current_height', part.currentHeight), okMember];
    if (path === hashesPath) {
      const hashes = part.hashes.subarray(place * hashLength);
      return messageOf([...shared, textMember('m_block_ids', hashes), numberMember('start_height', height)]);
    }
    if (height + 1 >= stop.to) {
      return nothingNew;
    }
    const end = place + stop.to - height;
    const blocks = part.blocksAt.slice(place, end).map((blockAt, index) => ({
      blockAt,
      indicesAt: part.indicesAt[place + index] ?? 0,
      own: part.concerning.get(height + index) ?? new Set<number>(),
    }));
    return messageOf([
      sectionsMember('blocks', blocks.length, thinBlocks(part.answer, blocks)),
      sectionsMember(
        'output_indices',
        blocks.length,
        part.answer.slice(part.indicesAt[place], part.indicesAt[end]),
      ),
      numberMember('start_height', height),
      ...shared,
    ]);
  }

  async end(): Promise<void> {
    this.#isAtEnd = true;
    for (const thread of this.#threads) {
      thread.end(() => new Error('The search for blocks has ended.'));
    }
    await Promise.all(this.#workers.map((worker) => worker.terminate()));
  }

  /** Each thread makes its share of the addresses' keys. */
  async #watch(): Promise<void> {
    const watched = this.#wallet.addresses + 2 * lookahead;
    const share = Math.ceil(watched / this.#threads.length);
    const made = await this.#onAll('spendKeys', (thread) => [
      this.#wallet.publicSpendKey,
      thread * share,
      share,
    ]);
    await this.#onAll('watch', () => [made.flat()]);
  }

  #onAll<Name extends keyof FinderFunctions>(
    name: Name,
    valuesFor: (thread: number) => Parameters<FinderFunctions[Name]>,
  ): Promise<ReturnType<FinderFunctions[Name]>[]> {
    const calls = this.#threads.map((thread, index) => thread.call(name, ...valuesFor(index)));
    return withTimeLimit(
      Promise.all(calls) as Promise<ReturnType<FinderFunctions[Name]>[]>,
      longestSilenceMs,
      () => {
        throw new Error('A thread that looks for blocks does not answer.');
      },
    );
  }

  /** The part that has this block. Null: there is none that could be used. */
  async #goTo(height: number): Promise<CurrentPart | null> {
    if (this.#current && height < this.#current.end) {
      return this.#current;
    }
    this.#current = null;
    for (;;) {
      const [part] = this.#parts;
      if (part && height < part.end) {
        this.#current = this.#describe(part, await part.findings);
        this.#parts.shift();
        this.#start = part.start;
        this.#readAhead();
        return this.#current;
      }
      if (part) {
        this.#parts.shift();
      } else if (this.#isAtEnd) {
        return null;
      }
      this.#readAhead();
      await this.#loading;
    }
  }

  #describe(part: Part, found: readonly Findings[]): CurrentPart {
    const current = { ...part, found, concerning: new Map() };
    for (const place of found.flatMap(({ places }) => places)) {
      addPlace(current, place);
    }
    addSpends(current, this.#keyImages);
    return current;
  }

  /** One request at a time, and none while enough is there. */
  #readAhead(): void {
    const held = [...this.#parts, ...(this.#current ? [this.#current] : [])];
    const answers = new Set(held.map(({ answer }) => answer));
    const bytes = [...answers].reduce((sum, { length }) => sum + length, 0);
    const isEnough = held.length >= partsAhead || (this.#parts.length > 0 && bytes > largestAhead);
    if (this.#loading || this.#isAtEnd || isEnough) {
      return;
    }
    this.#loading = this.#read().then((part) => {
      this.#loading = null;
      if (part) {
        this.#last = part;
        this.#parts.push(part);
        this.#readAhead();
      } else {
        this.#isAtEnd = true;
      }
    });
    // Whoever needs the blocks hears of it.
    this.#loading.catch(() => {});
  }

  async #read(): Promise<Part | null> {
    const before = this.#last;
    const start = before?.end ?? this.#start;
    if (before && before.end >= before.currentHeight - tail) {
      return null;
    }
    const outline = before?.rest ?? outlineOf(await this.#ask(blocksPath, requestFrom(start - 1)));
    const last = outline.start + outline.blocksAt.length - 3;
    const end = Math.min(start + this.#partLength, last, outline.currentHeight - tail);
    if (outline.start !== start || end <= start) {
      return null;
    }
    if (before && !outline.hashes.subarray(0, hashLength).equals(before.hashes.subarray(-hashLength))) {
      // The chain has changed meanwhile.
      return null;
    }
    await this.#ready;
    const length = end - start;
    const hashes = outline.hashes.subarray(0, (length + 1) * hashLength);
    const rest = end < last ? restOf(outline, length) : null;
    const findings = this.#find(outline.answer, outline.blocksAt.slice(0, length + 1));
    findings.catch(() => {});
    return { ...outline, hashes, end, rest, findings };
  }

  async #find(answer: Uint8Array, blocksAt: readonly number[]): Promise<readonly Findings[]> {
    const begunAt = performance.now();
    const findings = await this.#onAll('find', (thread) => [answer, blocksAt, thread, this.#threads.length]);
    const now = performance.now();
    // They may have been busy with the part before.
    const pace = blocksAt.length / (now - Math.max(begunAt, this.#doneAt));
    this.#partLength = Math.max(shortestPart, Math.round(pace * longestPartMs));
    this.#doneAt = now;
    return findings;
  }
}

function restOf({ start, blocksAt, indicesAt, hashes, ...outline }: Outline, length: number): Outline {
  return {
    ...outline,
    start: start + length,
    blocksAt: blocksAt.slice(length),
    indicesAt: indicesAt.slice(length),
    hashes: hashes.subarray(length * hashLength),
  };
}

/** Blocks that spend one of these coins concern the wallet too. */
function addSpends(part: CurrentPart, coins: ReadonlySet<number>): void {
  for (const { keyImages } of part.found) {
    for (let index = 0; index < keyImages.length; index += 2) {
      if (coins.has(keyImages[index + 1] ?? -1)) {
        addPlace(part, keyImages[index] ?? 0);
      }
    }
  }
}

function addPlace({ start, concerning }: CurrentPart, place: number): void {
  const height = start - 1 + blockAt(place);
  concerning.set(height, (concerning.get(height) ?? new Set()).add(transactionAt(place)));
}

function stopIn({ end, concerning }: CurrentPart, height: number): Omit<Stop, 'address'> {
  const nextFrom = (first: number) => {
    let next = first;
    while (next < end && !concerning.has(next)) {
      next += 1;
    }
    return next;
  };
  const next = nextFrom(height);
  const isLeap = next - height >= shortestLeap;
  if (next === end) {
    return { from: isLeap ? end : height, to: end };
  }
  let last = next;
  for (
    let other = nextFrom(last + 1);
    other < end && other - last < shortestLeap;
    other = nextFrom(last + 1)
  ) {
    last = other;
  }
  return { from: isLeap ? next : height, to: last + 1 };
}

/**
 * The request lists blocks that the wallet knows, from the newest on, and this is the place of the first that is here too.
 * It may begin with one of the main network that the library has built in. Below 0: there is none.
 */
function placeIn(hashes: Buffer, request: Uint8Array): number {
  let place = -1;
  const reader = new MessageReader(request);
  reader.section((name) => {
    if (name === 'block_ids') {
      const end = reader.textEnd();
      for (let { at } = reader; at < end && place < 0; at += hashLength) {
        place = hashes.indexOf(request.subarray(at, at + hashLength)) / hashLength;
      }
    }
    return false;
  });
  return place;
}

function requestFrom(height: number): Uint8Array {
  return messageOf([
    textMember('block_ids', genesis),
    ['prune', 11, Uint8Array.of(1)],
    numberMember('start_height', height),
  ]);
}

function outlineOf({ status, body }: DaemonAnswer): Outline {
  if (status !== 200) {
    // Public daemons stand behind servers that speak for them when they are busy.
    throw new HttpFailure('badResponse', `the daemon answered with status ${status}`, status);
  }
  // All threads read the same memory.
  const answer = new Uint8Array(new SharedArrayBuffer(body.length));
  answer.set(body);
  const blocksAt: number[] = [];
  const indicesAt: number[] = [];
  const hashes: Uint8Array[] = [];
  let currentHeight = 0;
  let startHeight = 0;
  const reader = new MessageReader(answer);
  const readList = (places: number[], read: () => void) => {
    for (let left = reader.size(); left > 0; left -= 1) {
      places.push(reader.at);
      read();
    }
    places.push(reader.at);
    return true;
  };
  const readBlock = () =>
    reader.section((name) => {
      if (name === 'block') {
        const end = reader.textEnd();
        hashes.push(previousHashIn(answer.subarray(reader.at, end)));
      }
      return false;
    });
  reader.section((name, kind) => {
    if (name === 'blocks') {
      return readList(blocksAt, readBlock);
    }
    if (name === 'output_indices') {
      return readList(indicesAt, () => reader.skip(12));
    }
    if (name === 'current_height') {
      currentHeight = reader.number(kind);
    } else if (name === 'start_height') {
      startHeight = reader.number(kind);
    }
    return false;
  });
  // The first is that of a block before the answer.
  const ofBlocks = Buffer.concat(hashes.slice(1));
  return { start: startHeight + 1, currentHeight, answer, blocksAt, indicesAt, hashes: ofBlocks };
}
