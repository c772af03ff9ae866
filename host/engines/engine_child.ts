import { type ChildProcess, fork } from 'node:child_process';
import { EngineEndedError } from '#/platform/engines/engines';
import { ChildCalls } from '../children/child_calls';
import type { HostEnvironment } from '../services/host_service';
import { followCuts } from '../services/network/cut_network';
import type { EngineSettings } from './engine';

/** How long an engine may take to save before it is killed. The next page waits for it. */
const cleanEndMs = 3_000;

/** What an engine's process sees of the host's own environment, which may hold secrets. */
const passedOn = [
  'LANG',
  'LC_ALL',
  'TZ',
  'TMPDIR',
  'TEMP',
  'TMP',
  'SystemRoot',
  'LD_LIBRARY_PATH',
  // Whom else Node trusts: behind a network that looks into all connections there is no other way to a node.
  'NODE_EXTRA_CA_CERTS',
  'NODE_USE_SYSTEM_CA',
  'RIVEVIR_ZANO_ENGINE',
  'RIVEVIR_ZCASH_ENGINE',
  'RIVEVIR_MONERO_CHAIN',
];

/** The host's end of one engine process. */
export class EngineChild {
  readonly #process: ChildProcess;
  readonly #calls: ChildCalls;
  #stopped: Promise<void> | null = null;
  /** Rejects when the engine could not start; its process is gone then. */
  readonly started: Promise<void>;
  /** Resolves when the process is gone and all that it said was heard. */
  readonly ended: Promise<void>;

  constructor(
    name: string,
    engineProcess: string,
    settings: EngineSettings,
    { dataFolder, log }: Pick<HostEnvironment, 'dataFolder' | 'log'>,
    onEvent: (name: string, value: unknown) => void,
  ) {
    const child = fork(engineProcess, [name], {
      cwd: dataFolder,
      env: {
        ...Object.fromEntries(passedOn.map((key) => [key, process.env[key]])),
        RIVEVIR_DATA: dataFolder,
      },
      execArgv: [],
      serialization: 'advanced',
      stdio: ['ignore', 'ignore', 'ignore', 'ipc'],
    });
    this.#process = child;
    this.#calls = new ChildCalls(
      {
        // A message that finds no process needs no answer: its end is told to all who wait. One that could not be
        // started has not even this function.
        post: (message) => void child.send?.(message as object, () => {}),
        onMessage: (listener) => child.on('message', listener),
      },
      (event, value) => {
        if (event === 'engine.trouble') {
          log.warn(`Engines: ${name} ${value}`);
        } else {
          onEvent(event, value);
        }
      },
    );
    this.ended = new Promise((resolve) => {
      child.once('error', (error) => {
        log.warn(`Engines: ${name} has trouble with its process: ${error}`);
        resolve();
      });
      child.once('close', (code, signal) => {
        if (!this.#stopped) {
          log.warn(`Engines: ${name} ended by itself (${signal ?? code}).`);
        }
        resolve();
      });
    });
    void this.ended.then(() =>
      this.#calls.end(() => new EngineEndedError(`The engine "${name}" has ended.`)),
    );
    this.started = this.#start(settings);
    // A process that ends while it is told has no network either.
    const unfollow = followCuts((isCut) => this.#calls.call('cutNetwork', isCut).catch(() => {}));
    void this.ended.then(unfollow);
  }

  call(method: string, values: readonly unknown[]): Promise<unknown> {
    return this.#calls.call('call', method, values);
  }

  async configure(settings: EngineSettings): Promise<void> {
    await this.started;
    await this.#calls.call('configure', settings);
  }

  stop(): Promise<void> {
    this.#stopped ??= this.#end();
    return this.#stopped;
  }

  /** Ends it as a crash does, with nothing saved. */
  kill(): void {
    // Without a process it would kill all of the host's group.
    if (this.#process.pid !== undefined) {
      this.#process.kill('SIGKILL');
    }
  }

  async #start(settings: EngineSettings): Promise<void> {
    try {
      await this.#calls.call('start', settings);
    } catch (error) {
      await this.stop();
      throw error;
    }
  }

  async #end(): Promise<void> {
    const kill = () => this.kill();
    const timer = setTimeout(kill, cleanEndMs);
    // Whether it could save or not, it ends now.
    this.#calls.call('close').then(kill, kill);
    await this.ended;
    clearTimeout(timer);
  }
}
