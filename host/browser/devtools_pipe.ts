import { EventEmitter } from 'node:events';
import type { Readable, Writable } from 'node:stream';
import { PendingAnswers } from '#/toolkit/pending_answers';

export type DevToolsValues = Readonly<Record<string, unknown>>;

type DevToolsMessage =
  | { readonly id: number; readonly result: DevToolsValues }
  | { readonly id: number; readonly error: { readonly message: string } }
  | { readonly method: string; readonly params: DevToolsValues; readonly sessionId?: string };

/**
 * Commands to a browser over two pipes that no other process can reach: JSON, each message ended by a zero.
 * It emits the browser's events by their names, with their values and the session that they belong to.
 */
export class DevToolsPipe extends EventEmitter {
  readonly #commands: Writable;
  readonly #answers = new PendingAnswers<DevToolsValues>();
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

  #receive(text: string): void {
    const messages = (this.#unread + text).split('\0');
    this.#unread = messages.pop() ?? '';
    for (const message of messages) {
      this.#handle(JSON.parse(message) as DevToolsMessage);
    }
  }

  #handle(message: DevToolsMessage): void {
    if ('method' in message) {
      this.emit(message.method, message.params, message.sessionId);
      return;
    }
    if ('error' in message) {
      this.#answers.reject(message.id, new Error(message.error.message));
    } else {
      this.#answers.resolve(message.id, message.result);
    }
  }

  #end(): void {
    this.#ended = true;
    this.#answers.rejectAll(() => new Error('The browser has ended.'));
  }
}
