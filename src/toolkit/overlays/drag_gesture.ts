export interface DragTarget {
  /** The sheet is touched: it stops, and says how many pixels below fully open it is. */
  grab(): number;
  move(offset: number): void;
  /** `velocity` in pixels per millisecond, down is positive. */
  release(offset: number, velocity: number): void;
}

/** What a touch is over that scrolls by itself. */
export interface Scroller {
  readonly isAtTop: boolean;
  /** Keeps it still although the browser already scrolls it with this touch. */
  lock(isLocked: boolean): void;
}

const slopPx = 4;
const velocityWindowMs = 80;

/**
 * One touch on a sheet. A list under the finger takes the movement while it can, the sheet takes the rest, and
 * they may take turns:
 *
 *     down with the list at its top     the sheet follows
 *     up with the sheet not fully open  the sheet follows
 *     anything else                     the list scrolls
 */
export class DragGesture {
  private isVertical: boolean | null = null;
  private holds = false;
  private offset = 0;
  private lastY: number;
  private moves: { readonly y: number; readonly time: number }[] = [];

  constructor(
    private readonly target: DragTarget,
    private readonly scroller: Scroller,
    private readonly startX: number,
    private readonly startY: number,
  ) {
    this.lastY = startY;
  }

  /** Whether the sheet takes this movement; the browser must then not scroll, or can't help it any more. */
  follow(x: number, y: number, time: number, canStopBrowser: boolean): boolean {
    if (this.isVertical === null) {
      const [dx, dy] = [Math.abs(x - this.startX), Math.abs(y - this.startY)];
      if (Math.max(dx, dy) < slopPx) {
        return false;
      }
      this.isVertical = dy > dx;
      if (this.isVertical) {
        this.offset = this.target.grab();
      }
    }
    if (!this.isVertical) {
      return false;
    }
    const step = y - this.lastY;
    this.lastY = y;
    this.moves = [...this.moves.filter((move) => time - move.time < velocityWindowMs), { y, time }];
    if (!this.holds && (step > 0 ? this.scroller.isAtTop : step < 0 && this.offset > 0)) {
      this.holds = true;
      this.scroller.lock(!canStopBrowser);
    }
    if (!this.holds) {
      return false;
    }
    this.offset = Math.max(0, this.offset + step);
    this.target.move(this.offset);
    if (this.offset === 0) {
      this.letGo();
    }
    return this.holds;
  }

  end(time: number): void {
    if (!this.isVertical) {
      return;
    }
    const [first] = this.moves;
    const last = this.moves.at(-1);
    const isMoving = this.holds && first && last && last.time > first.time;
    const rests = !last || time - last.time > velocityWindowMs;
    this.letGo();
    this.target.release(this.offset, isMoving && !rests ? (last.y - first.y) / (last.time - first.time) : 0);
  }

  private letGo(): void {
    this.holds = false;
    this.scroller.lock(false);
  }
}
