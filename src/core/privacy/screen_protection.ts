import type { AppLifecycle, LifecycleState } from '#/platform/lifecycle/app_lifecycle';
import { Cubit } from '#/toolkit/bloc';
import type { Cancel } from '#/toolkit/cancel';
import { Value } from '#/toolkit/value';
import { SensitiveCapture } from './sensitive_capture';

export class ScreenProtectionState extends Value<{
  /** The device protects the window, and the app is in front. */
  isReady: boolean;
  /** The device did not protect the window when it was last asked. */
  hasFailed: boolean;
  /** The window is being recorded, or lost its protection. */
  isExposed: boolean;
}> {
  get mayShow(): boolean {
    return this.isReady && !this.isExposed;
  }
}

let lastOwner = 0;

/** Holds the window's protection for one sensitive screen, and asks for it anew at each return to the app. */
export class ScreenProtection extends Cubit<ScreenProtectionState> {
  readonly #lifecycle: AppLifecycle;
  readonly #owner: number;
  #stopObserving: Cancel = () => {};
  /** An answer to an earlier generation is void. */
  #generation = 0;

  constructor(lifecycle: AppLifecycle) {
    super(new ScreenProtectionState({ isReady: false, hasFailed: false, isExposed: false }));
    this.#lifecycle = lifecycle;
    lastOwner += 1;
    this.#owner = lastOwner;
  }

  start(): void {
    this.#stopObserving = this.#lifecycle.observe((state) => this.#follow(state));
    void this.protect();
  }

  async protect(): Promise<void> {
    this.#generation += 1;
    const generation = this.#generation;
    const isProtected = await SensitiveCapture.acquire(this.#owner, (isExposed) =>
      this.emit(this.state.copyWith({ isExposed })),
    );
    if (generation === this.#generation) {
      const isReady = isProtected && this.#lifecycle.state === 'resumed';
      this.emit(this.state.copyWith({ isReady, hasFailed: !isProtected }));
    }
  }

  override close(): void {
    this.#stopObserving();
    void SensitiveCapture.release(this.#owner);
    super.close();
  }

  #follow(state: LifecycleState): void {
    if (state === 'resumed') {
      void this.protect();
    } else {
      this.#generation += 1;
      this.emit(this.state.copyWith({ isReady: false }));
    }
  }
}
