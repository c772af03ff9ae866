import { EventEmitter } from 'node:events';
import type { Readable, Writable } from 'node:stream';

export type DevToolsValues = Readonly<Record<string, unknown>>;

type DevToolsMessage =
  | { readonly id: number; readonly result: DevToolsValues }
  | { readonly id: number; readonly error: { readonly message: string } }
  | { readonly method: string; readonly params: DevToolsValues; readonly sessionId?: string };

interface WaitingCommand {
  resolve(result: DevToolsValues): void;
  reject(error: Error): void;
}

/**
 * Commands to a browser over two pipes that no other process can reach: JSON, each message ended by a zero.
 * It emits the browser's events by their names, with their values and the session that they belong to.
 */
export class DevToolsPipe extends EventEmitter {
  readonly #commands: Writable;
  readonly #waiting = new Map<number, WaitingCommand>();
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

  call(method: string, params: DevToolsValues = {}, sessionId?: string): Promise<DevToolsValues> {
    return new Promise((resolve, reject) => {
      if (this.#ended) {
        throw new Error(`${method}: the browser has ended.`);
      }
      this.#lastId += 1;
      this.#waiting.set(this.#lastId, { resolve, reject });
      this.#commands.write(`${JSON.stringify({ id: this.#lastId, method, params, sessionId })}\0`);
    });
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
    const waiting = this.#waiting.get(message.id);
    this.#waiting.delete(message.id);
    if ('error' in message) {
      waiting?.reject(new Error(message.error.message));
    } else {
      waiting?.resolve(message.result);
    }
  }

  #end(): void {
    this.#ended = true;
    for (const { reject } of this.#waiting.values()) {
      reject(new Error('The browser has ended.'));
    }
    this.#waiting.clear();
  }
}
