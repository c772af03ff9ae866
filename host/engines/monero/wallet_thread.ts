import { dirname, join } from 'node:path';
import { MessageChannel, Worker } from 'node:worker_threads';
import { answerCalls, ChildCalls } from '../../children/child_calls';
import { threadPort } from '../../children/thread_port';
import type { DaemonPost } from './daemon_post';
import type { KnownWallet } from './known_wallet';
import type { ThreadFunctions } from './thread_functions';

/** The library alone refuses the young chain of a practice node. */
const threadName =
  process.env.RIVEVIR_MONERO_CHAIN === 'practice' ? 'monero_practice_thread' : 'monero_thread';
/** The build puts it beside the module that this process was started with. */
const threadModule = join(dirname(process.argv[1] ?? ''), `${threadName}.js`);

/** The engine's end of a wallet's thread. */
export class WalletThread {
  readonly #worker: Worker;
  readonly #calls: ChildCalls;
  /** An open wallet is lost with its thread: the engine ends then, so that its callers learn of it. */
  holdsWallet = false;

  /** The library can't listen while it works, so `post` speaks to the daemon for it. */
  constructor(
    onNews: (news: Partial<KnownWallet>) => void,
    onTrouble: (trouble: string) => void,
    post: DaemonPost,
  ) {
    const { port1, port2 } = new MessageChannel();
    answerCalls(threadPort(port1), { post });
    this.#worker = new Worker(threadModule, {
      env: {},
      execArgv: [],
      workerData: port2,
      transferList: [port2],
    });
    this.#calls = new ChildCalls(threadPort(this.#worker), (name, news) =>
      name === 'trouble' ? onTrouble(news as string) : onNews(news as Partial<KnownWallet>),
    );
    let crash = new Error('The thread of a wallet has ended.');
    this.#worker.on('error', (error) => {
      crash = error;
    });
    this.#worker.on('exit', () => {
      if (this.holdsWallet) {
        throw crash;
      }
      // In the words for a damaged cache, the one thing that is known to bring the library down.
      this.#calls.end(() => new Error('input stream error: the library broke down'));
    });
  }

  call<Name extends keyof ThreadFunctions>(
    name: Name,
    ...values: Parameters<ThreadFunctions[Name]>
  ): Promise<Awaited<ReturnType<ThreadFunctions[Name]>>> {
    return this.#calls.call(name, ...values) as Promise<Awaited<ReturnType<ThreadFunctions[Name]>>>;
  }

  async end(): Promise<void> {
    this.holdsWallet = false;
    await this.#worker.terminate();
  }
}
