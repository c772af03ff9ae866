import { Worker } from 'node:worker_threads';
import { DatabaseError } from '#/platform/databases/databases';
import { ChildCalls } from '../../children/child_calls';
import { childModule } from '../../children/child_module';
import { threadPort } from '../../children/thread_port';
import type { HostLog } from '../../services/host_service';
import type { CallSql } from './sql_functions';

interface RunningThread {
  readonly worker: Worker;
  readonly calls: ChildCalls;
}

/**
 * The thread that works on database files. Every commit waits for the disk, which takes anything from a
 * millisecond to a second; the host's other services must not wait with it. It starts with the first call.
 */
export class SqlThread {
  readonly #log: HostLog;
  #running: Promise<RunningThread> | null = null;

  constructor(log: HostLog) {
    this.#log = log;
  }

  readonly call: CallSql = async (name, ...values) => {
    this.#running ??= this.#start();
    const { calls } = await this.#running;
    return calls.call(name, ...values) as never;
  };

  async close(): Promise<void> {
    const running = await this.#running;
    await running?.worker.terminate();
  }

  async #start(): Promise<RunningThread> {
    const worker = new Worker(await childModule('databases_worker'), { env: {}, execArgv: [] });
    const calls = new ChildCalls(threadPort(worker));
    // Its end follows. The message is left out, which may quote what was stored.
    worker.on('error', ({ name }) => this.#log.warn(`Databases: their thread crashed with ${name}.`));
    // Its databases are closed with it. The next call starts another thread, where they can be opened again.
    worker.on('exit', () => {
      this.#running = null;
      calls.end(() => new DatabaseError('Closed', 'The database thread has ended.'));
    });
    return { worker, calls };
  }
}
