import type { ScreenControl } from './screen_control';

/** `lock` is missing from the language's types, and from browsers whose screen does not turn. */
type TurningScreen = ScreenOrientation & { readonly lock?: (orientation: 'portrait') => Promise<void> };

export class WebScreenControl implements ScreenControl {
  #keepAwake = false;
  #wakeLock: WakeLockSentinel | null = null;

  constructor() {
    // The browser takes the lock away with the page out of sight and never gives it back by itself.
    document.addEventListener('visibilitychange', () => {
      if (this.#keepAwake && document.visibilityState === 'visible') {
        this.#hold().catch((error) => console.warn(`The screen may turn off: ${error}`));
      }
    });
  }

  async lockPortrait(): Promise<void> {
    try {
      await (screen.orientation as TurningScreen).lock?.('portrait');
    } catch (error) {
      // A computer's screen, or a browser window that may not turn it: there is nothing to hold then.
      if (!(error instanceof DOMException && ['NotSupportedError', 'SecurityError'].includes(error.name))) {
        throw error;
      }
    }
  }

  /** A page always lies below whatever the system draws over it; index.html asks for it with "viewport-fit". */
  async drawEdgeToEdge(): Promise<void> {}

  /** No browser lets a page dim or brighten the screen. */
  async setBrightness(_level: number | null): Promise<void> {}

  async setKeepAwake(on: boolean): Promise<void> {
    this.#keepAwake = on;
    if (on) {
      await this.#hold();
    } else {
      await this.#wakeLock?.release();
    }
  }

  async #hold(): Promise<void> {
    if (!('wakeLock' in navigator) || document.visibilityState === 'hidden') {
      return;
    }
    const lock = await navigator.wakeLock.request('screen');
    await this.#wakeLock?.release();
    this.#wakeLock = lock;
    // It may have been switched off while the browser was asked.
    if (!this.#keepAwake) {
      await lock.release();
    }
  }
}
