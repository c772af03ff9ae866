import { type ChildProcess, fork } from 'node:child_process';
import { createHash } from 'node:crypto';
import { hostname } from 'node:os';
import { join } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import { ChannelError } from '#/platform/channels/channels';
import { withTimeLimit } from '#/toolkit/timers';
import { ChildCalls } from '../children/child_calls';
import { childModule } from '../children/child_module';
import type { HostEnvironment } from '../services/host_service';
import type { CloudFolderOptions } from './cloud_folder';

/** A process that waits for a dead drive can't even be killed, and each new one would only wait beside it. */
const mostProcesses = 3;

const endLimitMs = 1_000;

interface RunningChild {
  readonly process: ChildProcess;
  readonly calls: ChildCalls;
  waiting: number;
}

/**
 * The folder in a process of its own: four reads that hang, as on a dead drive or of files that are kept online, would stop
 * all file access of the host. It starts with the first call. One that left a call unanswered gets no more of them.
 */
export class CloudFolderChild {
  readonly #options: CloudFolderOptions;
  readonly #dataFolder: string;
  readonly #running = new Set<RunningChild>();
  #current: Promise<RunningChild> | null = null;
  #closed = false;

  constructor(
    cloud: Omit<CloudFolderOptions, 'memory' | 'writer'>,
    { dataFolder }: Pick<HostEnvironment, 'dataFolder'>,
  ) {
    const device = createHash('sha256').update(`${hostname()}\n${dataFolder}`).digest('hex');
    this.#options = {
      ...cloud,
      writer: device.slice(0, 12),
      memory: join(dataFolder, 'cloud_folder.json'),
    };
    this.#dataFolder = dataFolder;
  }

  /** Whatever takes longer than `limitMs` is "offline". */
  async call(limitMs: number, name: string, ...values: readonly unknown[]): Promise<unknown> {
    this.#current ??= this.#start();
    const current = this.#current;
    const child = await current;
    child.waiting += 1;
    try {
      return await withTimeLimit(child.calls.call(name, ...values), limitMs, () => {
        if (this.#current === current) {
          this.#current = null;
        }
        throw new ChannelError('offline', 'the folder does not answer');
      });
    } finally {
      child.waiting -= 1;
      if (this.#current !== current && child.waiting === 0) {
        kill(child);
      }
    }
  }

  async close(): Promise<void> {
    this.#closed = true;
    const ended = [...this.#running].map((child) => {
      kill(child);
      return new Promise((resolve) => child.process.once('exit', resolve));
    });
    await Promise.race([Promise.all(ended), wait(endLimitMs, null, { ref: false })]);
  }

  async #start(): Promise<RunningChild> {
    try {
      const module = await childModule('cloud_folder_process');
      if (this.#closed || this.#running.size >= mostProcesses) {
        throw new ChannelError('offline', 'the folder does not answer');
      }
      return this.#fork(module);
    } catch (error) {
      this.#current = null;
      throw error;
    }
  }

  #fork(module: string): RunningChild {
    const started = fork(module, {
      cwd: this.#dataFolder,
      env: { RIVEVIR_DATA: this.#dataFolder, SystemRoot: process.env.SystemRoot },
      execArgv: [],
      serialization: 'advanced',
      stdio: ['ignore', 'ignore', 'ignore', 'ipc'],
    });
    const calls = new ChildCalls({
      // One that finds no process needs no answer: its end is told to all who wait.
      post: (message) => void started.send?.(message as object, () => {}),
      onMessage: (listener) => started.on('message', listener),
    });
    const child = { process: started, calls, waiting: 0 };
    this.#running.add(child);
    const current = this.#current;
    const end = () => {
      this.#running.delete(child);
      if (this.#current === current) {
        this.#current = null;
      }
      calls.end(() => new ChannelError('offline', 'the process of the folder has ended'));
    };
    started.once('error', end);
    started.once('exit', end);
    // Not by its environment, which others can read.
    calls.call('open', this.#options).catch(() => {});
    return child;
  }
}

function kill({ process: child }: RunningChild): void {
  // Without a process it would kill all of the host's group.
  if (child.pid !== undefined) {
    child.kill('SIGKILL');
  }
}
