import { EventEmitter } from 'node:events';
import type { Readable, Writable } from 'node:stream';
import { PendingAnswers } from '#/toolkit/pending_answers';

export type DevToolsValues = Readonly<Record<string, unknown>>;

type DevToolsMessage =
  | { readonly id: number; readonly result: DevToolsValues }
  | { readonly id: number; readonly error: { readonly message: string } }
  | { readonly method: string; readonly params: DevToolsValues; readonly sessionId?: string };

/**
 * Commands to one page, frame or worker of the browser. It emits their events by name, "end" when it has gone, and "flood"
 * when it has said more than anybody reads.
 */
export class DevToolsSession extends EventEmitter {
  /** What was long of late, from here and from all that belongs to the same page. */
  readonly long: { since: number; length: number };
  /** The ids of what runs within it, and ends with it: of that the browser tells nobody. */
  readonly inner = new Set<string>();
  readonly #pipe: DevToolsPipe;
  readonly #id: string;

  constructor(pipe: DevToolsPipe, id: string, page?: DevToolsSession) {
    super();
    this.#pipe = pipe;
    this.#id = id;
    this.long = page?.long ?? { since: 0, length: 0 };
    page?.inner.add(id);
    this.once('end', () => page?.inner.delete(id));
  }

  call(method: string, params?: DevToolsValues): Promise<DevToolsValues> {
    return this.#pipe.call(method, params, this.#id);
  }
}

/** In characters. Whatever is meant is shorter, even if each of its letters takes six. */
const longestMessage = 64 * 1024 * 1024;
/** All long messages of a page may have so much together within this time. Its pictures are asked for one by one. */
const longLength = 20_000;
const floodWindowMs = 10_000;
const picture = '{"method":"Page.screencastFrame"';
/** What a message is about stands at its beginning, and whose it is at its end. */
const edgeLength = 200;

/**
 * Commands to a browser over two pipes that no other process can reach: JSON, each message ended by a zero.
 * It emits the browser's events by their names, with their values, unless they belong to a session that was asked for.
 */
export class DevToolsPipe extends EventEmitter {
  readonly #commands: Writable;
  readonly #answers = new PendingAnswers<DevToolsValues>();
  readonly #sessions = new Map<string, DevToolsSession>();
  #unread = '';
  /** How a message begins that is too long to be read. */
  #floodStart: string | null = null;
  #lastId = 0;
  #ended = false;

  constructor(commands: Writable, answers: Readable) {
    super();
    this.#commands = commands;
    // A browser that was killed breaks both pipes. Then the answers close, and that is where it is dealt with.
    commands.on('error', () => {});
    answers.on('error', () => {});
    answers.setEncoding('utf8');
    answers.on('data', (text: string) => this.#receive(text));
    answers.once('close', () => this.#end());
  }

  get hasEnded(): boolean {
    return this.#ended;
  }

  async call(method: string, params: DevToolsValues = {}, sessionId?: string): Promise<DevToolsValues> {
    if (this.#ended) {
      throw new Error(`${method}: the browser has ended.`);
    }
    this.#lastId += 1;
    this.#commands.write(`${JSON.stringify({ id: this.#lastId, method, params, sessionId })}\0`);
    return this.#answers.to(this.#lastId);
  }

  /**
   * To be asked for as soon as its id is known: events that came before are lost. What belongs to a page, such as a frame,
   * counts as that.
   */
  session(id: string, page?: DevToolsSession): DevToolsSession {
    const session = this.#sessions.get(id) ?? new DevToolsSession(this, id, page);
    this.#sessions.set(id, session);
    return session;
  }

  #receive(text: string): void {
    // A page can make messages long: what has come of one is not searched again with each piece.
    const [end = '', ...next] = text.split('\0');
    this.#unread += end;
    if (this.#unread.length > longestMessage) {
      this.#floodStart ??= this.#unread.slice(0, edgeLength);
      this.#unread = this.#unread.slice(-edgeLength);
    }
    for (const start of next) {
      const message = this.#unread;
      const floodStart = this.#floodStart;
      this.#unread = start;
      this.#floodStart = null;
      if (floodStart === null && !this.#isFlood(message)) {
        this.#handle(JSON.parse(message) as DevToolsMessage);
      } else {
        this.#passOver(floodStart ?? message.slice(0, edgeLength), message.slice(-edgeLength));
      }
    }
  }

  #isFlood(message: string): boolean {
    if (message.length < longLength || message.startsWith(picture)) {
      return false;
    }
    const long = this.#speakerOf(message)?.long;
    if (!long) {
      return false;
    }
    const now = performance.now();
    if (now - long.since > floodWindowMs) {
      Object.assign(long, { since: now, length: 0 });
    }
    long.length += message.length;
    return long.length > longestMessage;
  }

  /** Given the end of a message, or all of it. No text of a page can look like this. */
  #speakerOf(end: string): DevToolsSession | undefined {
    const id = /[\]}],"sessionId":"(\w+)"\}$/.exec(end.slice(-edgeLength))?.[1];
    return this.#sessions.get(id ?? '');
  }

  /** Only a page can say so much, and only that page is to end. */
  #passOver(start: string, end: string): void {
    const id = /^\{"id":(\d+),/.exec(start)?.[1];
    if (id) {
      this.#answers.reject(Number(id), new Error('The browser answers more than anybody asked for.'));
    }
    this.#speakerOf(end)?.emit('flood');
  }

  #handle(message: DevToolsMessage): void {
    if ('method' in message) {
      const { method, params, sessionId } = message;
      if (method === 'Target.detachedFromTarget') {
        this.#endSession(params.sessionId as string);
      }
      const session = sessionId === undefined ? undefined : this.#sessions.get(sessionId);
      (session ?? this).emit(method, params);
      return;
    }
    if ('error' in message) {
      this.#answers.reject(message.id, new Error(message.error.message));
    } else {
      this.#answers.resolve(message.id, message.result);
    }
  }

  #endSession(id: string): void {
    const session = this.#sessions.get(id);
    this.#sessions.delete(id);
    session?.emit('end');
    for (const inner of session?.inner ?? []) {
      this.#endSession(inner);
    }
  }

  #end(): void {
    this.#ended = true;
    for (const id of [...this.#sessions.keys()]) {
      this.#endSession(id);
    }
    this.#answers.rejectAll(() => new Error('The browser has ended.'));
  }
}
