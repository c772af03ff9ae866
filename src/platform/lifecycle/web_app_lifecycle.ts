import type { Cancel } from '#/toolkit/cancel';
import type { AppLifecycle, LifecycleState } from './app_lifecycle';
import { LifecycleTrack } from './lifecycle_track';

/** The part of the clock that must be right before anyone hears "resumed". */
export interface SleepingClock {
  synchronise(): Promise<void>;
  onSleep(listener: () => void): Cancel;
}

/** How often an open window asks whether the machine slept: no event of the page tells that. */
const sleepCheck = 2_000;

export class WebAppLifecycle implements AppLifecycle {
  readonly #clock: SleepingClock;
  readonly #track = new LifecycleTrack(stateOfPage());

  constructor(clock: SleepingClock) {
    this.#clock = clock;
    const follow = () => void this.#follow();
    document.addEventListener('visibilitychange', follow);
    window.addEventListener('focus', follow);
    window.addEventListener('blur', follow);
    window.addEventListener('pagehide', () => this.#track.moveTo('detached'));
    setInterval(follow, sleepCheck);
    // A machine that sleeps is a phone with its screen off: the app was away, however open its window stayed.
    clock.onSleep(() => this.#track.moveTo('paused'));
  }

  get state(): LifecycleState {
    return this.#track.state;
  }

  observe(observer: (state: LifecycleState) => void): Cancel {
    return this.#track.observe(observer);
  }

  async #follow(): Promise<void> {
    if (stateOfPage() === 'paused') {
      this.#track.moveTo('paused');
      return;
    }
    if (stateOfPage() === 'inactive' && this.state === 'resumed') {
      this.#track.moveTo('inactive');
    }
    try {
      await this.#clock.synchronise();
    } catch {
      // The host is gone. Whether the app must lock can't be judged without it, so the app does not resume;
      // the lost connection is told to the person by those who hold it.
      return;
    }
    this.#track.moveTo(stateOfPage());
  }
}

function stateOfPage(): LifecycleState {
  if (document.visibilityState === 'hidden') {
    return 'paused';
  }
  return document.hasFocus() ? 'resumed' : 'inactive';
}
