import { dirname, join } from 'node:path';
import { Worker } from 'node:worker_threads';
import { ChildCalls } from '../../children/child_calls';
import type { KnownWallet } from './known_wallet';
import type { ThreadFunctions } from './thread_functions';

/** The build puts it beside the module that this process was started with. */
const threadModule = join(dirname(process.argv[1] ?? ''), 'monero_thread.js');

/** The engine's end of a wallet's thread. */
export class WalletThread {
  readonly #worker: Worker;
  readonly #calls: ChildCalls;

  constructor(onNews: (news: Partial<KnownWallet>) => void) {
    this.#worker = new Worker(threadModule, { env: {}, execArgv: [] });
    this.#calls = new ChildCalls(
      {
        post: (message) => this.#worker.postMessage(message),
        onMessage: (listener) => this.#worker.on('message', listener),
      },
      (_name, news) => onNews(news as Partial<KnownWallet>),
    );
    // The wallet is lost with it, and the engine ends, so that its callers learn of it.
    this.#worker.on('error', (error) => {
      throw error;
    });
  }

  call<Name extends keyof ThreadFunctions>(
    name: Name,
    ...values: Parameters<ThreadFunctions[Name]>
  ): Promise<Awaited<ReturnType<ThreadFunctions[Name]>>> {
    return this.#calls.call(name, ...values) as Promise<Awaited<ReturnType<ThreadFunctions[Name]>>>;
  }

  async end(): Promise<void> {
    await this.#worker.terminate();
  }
}
