import { type ChildProcess, spawn } from 'node:child_process';
import { once } from 'node:events';
import { setTimeout as wait } from 'node:timers/promises';

const startLimitMs = 30_000;

/** An installed program that a test runs to ask it things. */
export class ServerProgram {
  readonly #name: string;
  readonly #process: ChildProcess;

  private constructor(name: string, process: ChildProcess) {
    this.#name = name;
    this.#process = process;
  }

  /** Rejects when it is not installed. */
  static async start(name: string, options: readonly string[], folder?: string): Promise<ServerProgram> {
    const child = spawn(name, options, { cwd: folder, stdio: 'ignore' });
    await once(child, 'spawn');
    return new ServerProgram(name, child);
  }

  /** Asks until something comes back. When nothing does, it calls `giveUp` and throws. */
  async answers(ask: () => Promise<unknown>, giveUp: () => Promise<void>): Promise<void> {
    const limit = Date.now() + startLimitMs;
    // Until it listens, questions fail.
    while (!(await ask().catch(() => null))) {
      if (!this.#isRunning() || Date.now() > limit) {
        await giveUp();
        throw new Error(`${this.#name} does not start.`);
      }
      await wait(50);
    }
  }

  async stop(signal: 'SIGKILL' | 'SIGTERM' = 'SIGKILL'): Promise<void> {
    if (this.#isRunning()) {
      this.#process.kill(signal);
      await once(this.#process, 'exit');
    }
  }

  #isRunning(): boolean {
    return this.#process.exitCode === null && this.#process.signalCode === null;
  }
}
