interface PageTimer {
  readonly fire: () => void;
  readonly begun: number;
  due: number;
  /** Another one after each move. The page knows it by the first. */
  id: number;
}

declare global {
  interface Window {
    /** Lets the page's timers be as much older as the phone's clocks have been moved on. */
    moveTimers?(milliseconds: number): void;
  }
}

/**
 * Runs in a page before its own scripts, and has to bring along all that it needs. Timers that have come due fire in
 * their order and once each; what they start anew takes its full time.
 */
export function makeTimersMovable(): void {
  /** What is under way, a request with its time limit or an animation, gets so long to end by itself. */
  const shortestWait = 2_000;
  const { clearTimeout: cancel, setTimeout: start } = window;
  const timers = new Map<number, PageTimer>();

  window.setTimeout = ((run: TimerHandler, delay = 0, ...values: unknown[]) => {
    if (typeof run === 'string') {
      throw new TypeError('The page runs no text.');
    }
    const begun = performance.now();
    const fire = () => {
      timers.delete(id);
      run(...values);
    };
    const id = start(fire, delay);
    timers.set(id, { fire, begun, due: begun + delay, id });
    return id;
  }) as typeof window.setTimeout;
  window.clearTimeout = (id) => {
    cancel(timers.get(Number(id))?.id ?? id);
    timers.delete(Number(id));
  };

  window.moveTimers = (milliseconds) => {
    let last = 0;
    for (const timer of [...timers.values()].sort((a, b) => a.due - b.due)) {
      cancel(timer.id);
      const earliest = Math.max(timer.due - milliseconds, timer.begun + shortestWait, last);
      last = timer.due = Math.min(timer.due, earliest);
      timer.id = start(timer.fire, timer.due - performance.now());
    }
  };
}
