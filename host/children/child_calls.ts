import { type ErrorRecord, errorFromRecord, errorToRecord } from '#/platform/wire/error_record';
import { PendingAnswers } from '#/toolkit/pending_answers';

/** One end's road between the host and a process or thread that it started: plain values, in order. */
export interface ChildPort {
  /** Throws for a value that can't be copied. */
  post(message: unknown): void;
  onMessage(listener: (message: unknown) => void): void;
}

type AnyFunction = (...values: never[]) => unknown;
type Call = readonly [id: number, name: string, values: readonly unknown[]];
type Outcome =
  readonly [id: number, succeeded: true, result: unknown] | readonly [number, false, ErrorRecord];
/** What a child says unasked. */
export type ChildEvent = readonly [name: string, value: unknown];

/** The host's end. Calls overlap, and each is answered whenever the child is done with it. */
export class ChildCalls {
  readonly #port: ChildPort;
  readonly #answers = new PendingAnswers();
  #lastId = 0;
  #end: (() => Error) | null = null;

  constructor(port: ChildPort, onEvent: (...event: ChildEvent) => void = () => {}) {
    this.#port = port;
    port.onMessage((received) => {
      const message = received as Outcome | ChildEvent;
      if (message.length === 2) {
        onEvent(...message);
      } else {
        this.#settle(message);
      }
    });
  }

  async call(name: string, ...values: readonly unknown[]): Promise<unknown> {
    if (this.#end) {
      throw this.#end();
    }
    this.#lastId += 1;
    this.#port.post([this.#lastId, name, values] satisfies Call);
    return this.#answers.to(this.#lastId);
  }

  /** The child is gone: calls that wait, and all later ones, fail with such an error. */
  end(createError: () => Error): void {
    this.#end ??= createError;
    this.#answers.rejectAll(this.#end);
  }

  #settle([id, succeeded, outcome]: Outcome): void {
    if (succeeded) {
      this.#answers.resolve(id, outcome);
    } else {
      this.#answers.reject(id, errorFromRecord(outcome));
    }
  }
}

/** The child's end: answers with these functions. One that is synchronous runs before the next call is read. */
export function answerCalls(port: ChildPort, functions: Readonly<Record<string, AnyFunction>>): void {
  const answer = async ([id, name, values]: Call) => {
    try {
      const result = await functions[name]?.(...(values as never[]));
      port.post([id, true, result] satisfies Outcome);
    } catch (error) {
      const record = errorToRecord(error);
      try {
        port.post([id, false, record] satisfies Outcome);
      } catch {
        // One of its fields can't be copied; the error itself must still arrive.
        port.post([id, false, { ...record, fields: {} }] satisfies Outcome);
      }
    }
  };
  port.onMessage((message) => void answer(message as Call));
}
