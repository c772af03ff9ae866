import { type ChildProcess, fork } from 'node:child_process';
import { setTimeout as wait } from 'node:timers/promises';
import type { WebViewEvent } from '#/platform/web_views/web_views_host';
import type { DevToolsValues } from '../../browser/devtools_pipe';
import { ChildCalls } from '../../children/child_calls';
import { childModule } from '../../children/child_module';
import type { HostLog } from '../host_service';
import type { WebBrowserOptions } from './web_browser';
import type { WebPageMethod, WebPageOptions } from './web_pages';

/** How long each way to end may take before the process is killed. */
const endLimitMs = { close: 4_000, kill: 1_000 };
/** The browser ends when nobody speaks with it any more, and then it still writes. */
const browserEndLimitMs = 3_000;

export type TellOfView = (view: number, event: WebViewEvent) => void;

/** By program, what it calls itself. */
let userAgents: ReadonlyMap<string, string> = new Map();

/**
 * The host's end of the process that holds the browser of web pages. A page can make the browser say whatever it likes, at
 * any length: who reads that may stumble, and the wallet goes on.
 */
export class WebPagesChild {
  readonly #process: ChildProcess;
  readonly #calls: ChildCalls;
  /** Known once it has ended in order. */
  sessionCookies: readonly DevToolsValues[] = [];
  /** Resolves when nobody answers any more. */
  readonly ended: Promise<unknown>;
  /** Resolves when the browser has ended too, and its folder is free. */
  readonly #left: Promise<unknown>;

  private constructor(module: string, tell: TellOfView, log: HostLog) {
    const child = fork(module, {
      execArgv: [],
      serialization: 'advanced',
      // The browser has the same output, which closes when both have ended.
      stdio: ['ignore', 'pipe', 'ignore', 'ipc'],
    });
    child.stdout?.resume();
    this.#process = child;
    this.#calls = new ChildCalls(
      {
        // One that finds no process needs no answer: its end is told to all who wait.
        post: (message) => void child.send?.(message as object, () => {}),
        onMessage: (listener) => child.on('message', listener),
      },
      (name, value) => {
        if (name === 'event') {
          tell(...(value as Parameters<TellOfView>));
        } else if (name === 'sessionCookies') {
          this.sessionCookies = value as typeof this.sessionCookies;
        } else {
          log.warn(`Web views: ${value}`);
        }
      },
    );
    const closed = new Promise((resolve) => child.once('close', resolve));
    this.ended = new Promise((resolve) => {
      child.once('error', resolve);
      child.once('exit', resolve);
    });
    this.#left = this.ended.then(() => {
      this.#calls.end(() => new Error('The pages have ended.'));
      return Promise.race([closed, wait(browserEndLimitMs, null, { ref: false })]);
    });
  }

  /** Null when there is no browser that starts. Rejects when something else is in its way, such as a full disk. */
  static async start(
    options: Omit<WebBrowserOptions, 'userAgents'>,
    tell: TellOfView,
    log: HostLog,
  ): Promise<WebPagesChild | null> {
    const child = new WebPagesChild(await childModule('web_pages_process'), tell, log);
    const known = await child.#calls.call('start', { ...options, userAgents }).catch(async (error) => {
      await child.end('kill');
      throw error;
    });
    if (known) {
      userAgents = known as typeof userAgents;
      return child;
    }
    await child.end('kill');
    return null;
  }

  async open(view: number, options: WebPageOptions): Promise<void> {
    await this.#calls.call('open', view, options);
  }

  call(view: number, method: WebPageMethod, values: readonly unknown[]): Promise<unknown> {
    return this.#calls.call('call', view, method, values);
  }

  evaluateShown(script: string): Promise<unknown> {
    return this.#calls.call('evaluateShown', script);
  }

  /** "close" in order, so that people are still logged in the next time; "kill" at once, whatever is not written yet. */
  async end(how: 'close' | 'kill'): Promise<void> {
    const kill = () => {
      // Without a process it would kill all of the host's group.
      if (this.#process.pid !== undefined) {
        this.#process.kill('SIGKILL');
      }
    };
    // Alone, the process would leave behind a browser that a page keeps busy, and no other starts beside that.
    const force = how === 'close' ? () => void this.end('kill') : kill;
    const timer = setTimeout(force, endLimitMs[how]);
    this.#calls.call(how).then(kill, kill);
    await this.#left;
    clearTimeout(timer);
  }
}
