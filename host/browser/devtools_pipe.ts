import { EventEmitter } from 'node:events';
import type { Readable, Writable } from 'node:stream';
import { PendingAnswers } from '#/toolkit/pending_answers';

export type DevToolsValues = Readonly<Record<string, unknown>>;

type DevToolsMessage =
  | { readonly id: number; readonly result: DevToolsValues }
  | { readonly id: number; readonly error: { readonly message: string } }
  | { readonly method: string; readonly params: DevToolsValues; readonly sessionId?: string };

/** Commands to one page, frame or worker of the browser. It emits their events by name, and "end" when it has gone. */
export class DevToolsSession extends EventEmitter {
  readonly #pipe: DevToolsPipe;
  readonly #id: string;

  constructor(pipe: DevToolsPipe, id: string) {
    super();
    this.#pipe = pipe;
    this.#id = id;
  }

  call(method: string, params?: DevToolsValues): Promise<DevToolsValues> {
    return this.#pipe.call(method, params, this.#id);
  }
}

const longestMessage = 128 * 1024 * 1024;

/**
 * Commands to a browser over two pipes that no other process can reach: JSON, each message ended by a zero.
 * It emits the browser's events by their names, with their values, unless they belong to a session that was asked for.
 */
export class DevToolsPipe extends EventEmitter {
  readonly #commands: Writable;
  readonly #answers = new PendingAnswers<DevToolsValues>();
  readonly #sessions = new Map<string, DevToolsSession>();
  #unread = '';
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

  async call(method: string, params: DevToolsValues = {}, sessionId?: string): Promise<DevToolsValues> {
    if (this.#ended) {
      throw new Error(`${method}: the browser has ended.`);
    }
    this.#lastId += 1;
    this.#commands.write(`${JSON.stringify({ id: this.#lastId, method, params, sessionId })}\0`);
    return this.#answers.to(this.#lastId);
  }

  /** To be asked for as soon as its id is known: events that came before are lost. */
  session(id: string): DevToolsSession {
    const session = this.#sessions.get(id) ?? new DevToolsSession(this, id);
    this.#sessions.set(id, session);
    return session;
  }

  #receive(text: string): void {
    // A page can make messages long: what has come of one is not searched again with each piece.
    const [end = '', ...next] = text.split('\0');
    if (this.#unread.length + end.length > longestMessage) {
      throw new Error('The browser says more than can be meant.');
    }
    this.#unread += end;
    for (const start of next) {
      const message = this.#unread;
      this.#unread = start;
      this.#handle(JSON.parse(message) as DevToolsMessage);
    }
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
  }

  #end(): void {
    this.#ended = true;
    for (const id of [...this.#sessions.keys()]) {
      this.#endSession(id);
    }
    this.#answers.rejectAll(() => new Error('The browser has ended.'));
  }
}
