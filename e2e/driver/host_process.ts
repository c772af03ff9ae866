import { type ChildProcess, execFile, fork } from 'node:child_process';
import { once } from 'node:events';
import { readdir, readFile } from 'node:fs/promises';
import { createInterface } from 'node:readline';
import { setTimeout as wait } from 'node:timers/promises';
import { fileURLToPath } from 'node:url';
import { promisify } from 'node:util';

const builtProgram = fileURLToPath(new URL('../../dist/host/main.js', import.meta.url));
const startLimitMs = 20_000;
const stopLimitMs = 10_000;

interface HostReady {
  readonly event: 'ready';
  readonly address: string;
}

interface HostAnswer {
  readonly id: number;
  readonly result?: unknown;
  readonly error?: unknown;
}

/** The built host in a process of its own, as a person starts it, but without a window. */
export class HostProcess {
  readonly #child: ChildProcess;
  readonly #closed: Promise<unknown>;
  readonly #answers = new Map<number, (answer: HostAnswer) => void>();
  #address = '';
  #lastId = 0;

  private constructor(
    readonly dataFolder: string,
    /** What it prints, line by line. */
    readonly log: string[],
    program = builtProgram,
    settings: NodeJS.ProcessEnv = {},
  ) {
    this.#child = fork(program, {
      env: {
        ...process.env,
        NODE_ENV: undefined,
        RIVEVIR_DATA: dataFolder,
        RIVEVIR_PORT: undefined,
        RIVEVIR_BROWSER: 'none',
        RIVEVIR_KEYRING: 'off',
        RIVEVIR_CLOUD: undefined,
        RIVEVIR_CLOUD_PASSWORD: undefined,
        ...settings,
      },
      execArgv: [],
      stdio: ['ignore', 'pipe', 'pipe', 'ipc'],
    });
    this.#closed = once(this.#child, 'close');
    for (const stream of [this.#child.stdout, this.#child.stderr]) {
      if (stream) {
        createInterface(stream).on('line', (line) => log.push(`host: ${line}`));
      }
    }
    const endWithTests = () => this.#child.kill('SIGKILL');
    process.once('exit', endWithTests);
    this.#child.once('exit', () => process.off('exit', endWithTests));
  }

  /** Rejects with what the host printed when it ends before it is ready. */
  static async start(
    dataFolder: string,
    log: string[] = [],
    program?: string,
    settings?: NodeJS.ProcessEnv,
  ): Promise<HostProcess> {
    const host = new HostProcess(dataFolder, log, program, settings);
    const ready = new Promise<void>((resolve) => {
      host.#child.on('message', (message: HostReady | HostAnswer) => {
        if ('event' in message) {
          host.#address = message.address;
          resolve();
        } else {
          host.#answers.get(message.id)?.(message);
        }
      });
    });
    const outcome = await Promise.race([
      ready,
      host.#closed.then(() => 'ended' as const),
      wait(startLimitMs, 'gave no sign of life' as const, { ref: false }),
    ]);
    if (outcome) {
      host.#child.kill('SIGKILL');
      throw new Error(`The host ${outcome} before it was ready:\n${host.log.join('\n')}`);
    }
    return host;
  }

  /** Starts it and ends it as a crash does, before or after it is ready. */
  static async startAndKill(dataFolder: string, afterMs: number): Promise<void> {
    const host = new HostProcess(dataFolder, []);
    await wait(afterMs);
    await host.kill();
  }

  /** The page's address with the secret of this start. */
  get address(): string {
    return this.#address;
  }

  get processId(): number | undefined {
    return this.#child.pid;
  }

  /** Megabytes of memory that the process holds. */
  async memory(): Promise<number> {
    const { stdout } = await promisify(execFile)('ps', ['-o', 'rss=', '-p', `${this.#child.pid}`]);
    return (Number(stdout) * 1024) / 1e6;
  }

  /** Runs one of the commands that only the process that started the host can give. */
  async command(command: string, value?: unknown): Promise<unknown> {
    this.#lastId += 1;
    const id = this.#lastId;
    const answered = new Promise<HostAnswer>((resolve) => this.#answers.set(id, resolve));
    const ended = this.#closed.then((): HostAnswer => ({ id, error: 'The host ended.' }));
    this.#child.send({ id, command, value });
    const answer = await Promise.race([answered, ended]);
    this.#answers.delete(id);
    if (answer.error !== undefined) {
      throw new Error(`${command}: ${answer.error}`);
    }
    return answer.result;
  }

  /** Ends the host as Ctrl-C does, and fails when it or a process that it started stays. */
  async stop(): Promise<void> {
    if (this.#isRunning()) {
      this.#child.kill('SIGINT');
      const late = await Promise.race([
        this.#closed.then(() => false),
        wait(stopLimitMs, true, { ref: false }),
      ]);
      if (late) {
        await this.kill();
        throw new Error(`The host did not stop within ${stopLimitMs / 1000} s.`);
      }
    }
    const left = await processesOver(this.dataFolder);
    if (left.length > 0) {
      throw new Error(`The host stopped and left running: ${left.join(', ')}`);
    }
  }

  /** Ends the host as a crash or a power cut does. */
  async kill(): Promise<void> {
    this.#child.kill('SIGKILL');
    await this.#closed;
  }

  #isRunning(): boolean {
    return this.#child.exitCode === null && this.#child.signalCode === null;
  }
}

/** Processes inherit their environment, so the data folder in it names all that belongs to one host. */
async function processesOver(dataFolder: string): Promise<string[]> {
  if (process.platform !== 'linux') {
    return [];
  }
  const found: string[] = [];
  for (const pid of await readdir('/proc')) {
    if (/^\d+$/.test(pid)) {
      const environment = await readFile(`/proc/${pid}/environ`, 'utf8').catch(() => '');
      if (environment.split('\0').includes(`RIVEVIR_DATA=${dataFolder}`)) {
        const command = await readFile(`/proc/${pid}/cmdline`, 'utf8').catch(() => '');
        found.push(`${pid} ${command.replaceAll('\0', ' ').trim()}`);
      }
    }
  }
  return found;
}
