import type { DevToolsSession } from '../../browser/devtools_pipe';

/** Threads of a page. They would go on at full speed while nobody sees it, unlike its documents. */
export class PageWorkers {
  readonly #sessions = new Set<DevToolsSession>();
  #areResting = false;

  /** It is paused until its session is told to run. */
  add(session: DevToolsSession): void {
    this.#sessions.add(session);
    session.once('end', () => this.#sessions.delete(session));
    if (this.#areResting) {
      this.#pause(session);
    }
  }

  rest(areResting: boolean): void {
    if (areResting === this.#areResting) {
      return;
    }
    this.#areResting = areResting;
    for (const session of this.#sessions) {
      if (areResting) {
        this.#pause(session);
      } else {
        // Whoever is paused goes on.
        session.call('Debugger.disable').catch(() => {});
      }
    }
  }

  #pause(session: DevToolsSession): void {
    session.call('Debugger.enable').catch(() => {});
    session.call('Debugger.pause').catch(() => {});
  }
}
