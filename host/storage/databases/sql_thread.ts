import { Worker } from 'node:worker_threads';
import { DatabaseError } from '#/platform/databases/databases';
import { ChildCalls } from '../../children/child_calls';
import { childModule } from '../../children/child_module';
import { threadPort } from '../../children/thread_port';
import type { HostLog } from '../../services/host_service';
import type { CallSql } from './sql_functions';

interface RunningThread {
  call(name: string, ...values: readonly unknown[]): Promise<unknown>;
  end(): Promise<unknown>;
}

/**
 * The thread that works on database files. Every commit waits for the disk, which takes anything from a
 * millisecond to a second; the host's other services must not wait with it. It starts with the first call.
 */
export class SqlThread {
  readonly #log: HostLog;
  readonly #limitMs: number;
  #running: Promise<RunningThread> | null = null;

  /** When no answer came for `limitMs` the thread is ended: nothing else stops a statement without end. */
  constructor(log: HostLog, limitMs: number) {
    this.#log = log;
    this.#limitMs = limitMs;
  }

  readonly call: CallSql = async (name, ...values) => {
    this.#running ??= this.#start();
    const { call } = await this.#running;
    return call(name, ...values) as never;
  };

  async close(): Promise<void> {
    const running = await this.#running;
    await running?.end();
  }

  async #start(): Promise<RunningThread> {
    const worker = new Worker(await childModule('databases_worker'), { env: {}, execArgv: [] });
    const calls = new ChildCalls(threadPort(worker));
    let patience: NodeJS.Timeout | undefined;
    // Its end follows. The message is left out, which may quote what was stored.
    worker.on('error', ({ name }) => this.#log.warn(`Databases: their thread crashed with ${name}.`));
    // Its databases are closed with it. The next call starts another thread, where they can be opened again.
    worker.on('exit', () => {
      this.#running = null;
      calls.end(() => new DatabaseError('Interrupted', 'The thread of the databases has ended.'));
    });

    let unanswered = 0;
    const waitForAnswer = () => {
      clearTimeout(patience);
      if (unanswered > 0) {
        patience = setTimeout(() => {
          this.#log.warn('Databases: a statement took too long and was ended.');
          void worker.terminate();
        }, this.#limitMs);
      }
    };
    return {
      async call(name, ...values) {
        unanswered += 1;
        if (unanswered === 1) {
          waitForAnswer();
        }
        try {
          return await calls.call(name, ...values);
        } finally {
          unanswered -= 1;
          waitForAnswer();
        }
      },
      end: () => worker.terminate(),
    };
  }
}
