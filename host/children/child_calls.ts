import { type ErrorRecord, errorFromRecord, errorToRecord } from '#/platform/wire/error_record';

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

interface WaitingCall {
  resolve(result: unknown): void;
  reject(error: Error): void;
}

/** The host's end. Calls overlap, and each is answered whenever the child is done with it. */
export class ChildCalls {
  readonly #port: ChildPort;
  readonly #waiting = new Map<number, WaitingCall>();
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

  call(name: string, ...values: readonly unknown[]): Promise<unknown> {
    return new Promise((resolve, reject) => {
      if (this.#end) {
        throw this.#end();
      }
      this.#lastId += 1;
      this.#port.post([this.#lastId, name, values] satisfies Call);
      this.#waiting.set(this.#lastId, { resolve, reject });
    });
  }

  /** The child is gone: calls that wait, and all later ones, fail with such an error. */
  end(createError: () => Error): void {
    this.#end ??= createError;
    for (const { reject } of this.#waiting.values()) {
      reject(this.#end());
    }
    this.#waiting.clear();
  }

  #settle([id, succeeded, outcome]: Outcome): void {
    const waiting = this.#waiting.get(id);
    this.#waiting.delete(id);
    if (succeeded) {
      waiting?.resolve(outcome);
    } else {
      waiting?.reject(errorFromRecord(outcome));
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
