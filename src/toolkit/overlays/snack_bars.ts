import type { Cancel } from '../cancel';
import { ChangeNotifier } from '../change_notifier';
import { token } from '../locator';
import { startPatientTimer } from '../navigation/press_cover';
import { startTimer } from '../timers';

export interface SnackBarOptions {
  readonly action?: { readonly label: string; readonly onPressed: () => void };
  readonly durationMs?: number;
}

export interface SnackBar extends SnackBarOptions {
  readonly id: number;
  readonly message: string;
}

/** Time for a bar to go out of sight before the next one comes. */
export const snackBarExitMs = 160;

/** Short messages, one at a time; later ones wait. They stay when the page changes. */
export class SnackBars extends ChangeNotifier {
  #bars: readonly SnackBar[] = [];
  #leaving = false;
  #lastId = 0;
  #cancelTimer: Cancel = () => {};

  get current(): SnackBar | null {
    return this.#bars[0] ?? null;
  }

  get isLeaving(): boolean {
    return this.#leaving;
  }

  /**
   * A message that shows already stays longer, in place of coming twice. Call the returned function when what it is
   * about has ended.
   */
  show(message: string, options: SnackBarOptions = {}): Cancel {
    const same = this.#bars.find(
      (bar) => bar.message === message && !(this.#leaving && bar === this.current),
    );
    this.#lastId += 1;
    const bar = { ...options, message, id: same?.id ?? this.#lastId };
    this.#bars = same ? this.#bars.with(this.#bars.indexOf(same), bar) : [...this.#bars, bar];
    if (bar === this.current) {
      this.#begin();
    }
    return () => this.#end(bar.id);
  }

  /** The same for a message that makes the one that shows now useless. */
  replace(message: string, options?: SnackBarOptions): Cancel {
    this.hideCurrent();
    return this.show(message, options);
  }

  hideCurrent(): void {
    if (!this.current || this.#leaving) {
      return;
    }
    this.#leaving = true;
    this.#cancelTimer();
    this.#cancelTimer = startTimer(snackBarExitMs, () => {
      this.#leaving = false;
      this.#bars = this.#bars.slice(1);
      this.#begin();
    });
    this.notifyListeners();
  }

  /** Takes away all bars at once, also those that wait. */
  clear(): void {
    this.#cancelTimer();
    this.#leaving = false;
    this.#bars = [];
    this.notifyListeners();
  }

  /** Whoever has got to its action with keys may read it first. Its time begins anew when they leave. */
  hold(): Cancel {
    this.#cancelTimer();
    const held = this.current;
    return () => !this.#leaving && held === this.current && this.#begin();
  }

  #end(id: number): void {
    if (this.current?.id === id) {
      this.hideCurrent();
    } else {
      this.#bars = this.#bars.filter((bar) => bar.id !== id);
    }
  }

  #begin(): void {
    this.#cancelTimer();
    if (this.current) {
      this.#cancelTimer = startPatientTimer(this.current.durationMs ?? 4000, () => this.hideCurrent());
    }
    this.notifyListeners();
  }
}

export const snackBarsToken = token<SnackBars>('SnackBars');
