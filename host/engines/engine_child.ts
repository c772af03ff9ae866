import { type ChildProcess, fork } from 'node:child_process';
import { EngineEndedError } from '#/platform/engines/engines';
import { ChildCalls } from '../children/child_calls';
import { childModule } from '../children/child_module';
import type { HostEnvironment } from '../host_service';
import type { EngineSettings } from './engine';

/** How long an engine may take to save before it is killed. The next page waits for it. */
const cleanEndMs = 3_000;

/** What an engine's process sees of the host's own environment, which may hold secrets. */
const passedOn = ['LANG', 'LC_ALL', 'TZ', 'TMPDIR', 'TEMP', 'TMP', 'SystemRoot', 'LD_LIBRARY_PATH'];

/** The host's end of one engine process. */
export class EngineChild {
  readonly #process: ChildProcess;
  readonly #calls: ChildCalls;
  #stopped: Promise<void> | null = null;
  /** Resolves when the process is gone and all that it said was heard. */
  readonly ended: Promise<void>;

  private constructor(
    name: string,
    file: string,
    { dataFolder, log }: HostEnvironment,
    onEvent: (name: string, value: unknown) => void,
  ) {
    const child = fork(file, [name], {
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
        // A message that finds the process gone needs no answer: its end is told to all who wait.
        post: (message) => void child.send(message as object, () => {}),
        onMessage: (listener) => child.on('message', listener),
      },
      (event, value) => {
        if (event === 'engine.crashed') {
          log.warn(`Engines: ${name} crashed: ${value}`);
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
  }

  static async start(
    name: string,
    environment: HostEnvironment,
    settings: EngineSettings,
    onEvent: (name: string, value: unknown) => void,
  ): Promise<EngineChild> {
    const child = new EngineChild(name, await childModule('engine_process'), environment, onEvent);
    try {
      await child.#calls.call('start', settings);
    } catch (error) {
      await child.stop();
      throw error;
    }
    return child;
  }

  call(method: string, values: readonly unknown[]): Promise<unknown> {
    return this.#calls.call('call', method, values);
  }

  configure(settings: EngineSettings): Promise<unknown> {
    return this.#calls.call('configure', settings);
  }

  stop(): Promise<void> {
    this.#stopped ??= this.#end();
    return this.#stopped;
  }

  async #end(): Promise<void> {
    const kill = () => this.#process.kill('SIGKILL');
    const timer = setTimeout(kill, cleanEndMs);
    // Whether it could save or not, it ends now.
    this.#calls.call('close').then(kill, kill);
    await this.ended;
    clearTimeout(timer);
  }
}
