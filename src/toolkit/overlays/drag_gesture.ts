import { FingerSpeed } from '../finger_speed';

export interface DragTarget {
  /** Stops where it is, and says how many pixels below fully open that is. */
  grab(): number;
  move(offset: number): void;
  /** `velocity` in pixels per millisecond, down is positive. */
  release(velocity: number): void;
}

/** What lies under the finger and scrolls by itself. */
export interface Scroller {
  readonly isAtTop: boolean;
  /** Keeps it still although the browser already scrolls it with this touch. */
  lock(isLocked: boolean): void;
}

const slopPx = 4;

/**
 * One touch on a sheet. A list under the finger takes the movement while it can, the sheet takes the rest, and
 * they may take turns:
 *
 *     down with the list at its top     the sheet follows
 *     up with the sheet not fully open  the sheet follows
 *     anything else                     the list scrolls
 */
export class DragGesture {
  readonly #target: DragTarget;
  readonly #scroller: Scroller;
  readonly #start: { readonly x: number; readonly y: number };
  readonly #speed = new FingerSpeed();
  #isVertical: boolean | null = null;
  #holdsSheet = false;
  #offset = 0;
  #lastY: number;

  constructor(target: DragTarget, scroller: Scroller, x: number, y: number) {
    this.#target = target;
    this.#scroller = scroller;
    this.#start = { x, y };
    this.#lastY = y;
  }

  /**
   * Whether the sheet takes this movement. The browser must then not scroll; `isTooLate` when it does already and
   * can't be stopped.
   */
  follow(x: number, y: number, time: number, isTooLate: boolean): boolean {
    if (!this.#decideDirection(x, y)) {
      return false;
    }
    const step = y - this.#lastY;
    this.#lastY = y;
    this.#speed.add(y, time);
    if (!this.#holdsSheet && (step > 0 ? this.#scroller.isAtTop : step < 0 && this.#offset > 0)) {
      this.#holdsSheet = true;
      this.#scroller.lock(isTooLate);
    }
    if (!this.#holdsSheet) {
      return false;
    }
    this.#offset = Math.max(0, this.#offset + step);
    this.#target.move(this.#offset);
    if (this.#offset === 0) {
      this.#letGo();
    }
    return true;
  }

  end(time: number): void {
    if (!this.#isVertical) {
      return;
    }
    const velocity = this.#holdsSheet ? this.#speed.at(time) : 0;
    this.#letGo();
    this.#target.release(velocity);
  }

  /** Answers whether the touch moves up or down; the first few pixels tell. */
  #decideDirection(x: number, y: number): boolean {
    if (this.#isVertical === null) {
      const [dx, dy] = [Math.abs(x - this.#start.x), Math.abs(y - this.#start.y)];
      if (Math.max(dx, dy) < slopPx) {
        return false;
      }
      this.#isVertical = dy > dx;
      if (this.#isVertical) {
        this.#offset = this.#target.grab();
      }
    }
    return this.#isVertical;
  }

  #letGo(): void {
    this.#holdsSheet = false;
    this.#scroller.lock(false);
  }
}
