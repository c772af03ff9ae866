import { easeOutCubic, halt, moveIn, moveOut, moveTo } from '../navigation/motion';
import type { DragTarget } from './drag_gesture';
import { placeAfterRelease, type SheetPlaces } from './sheet_places';

const enterTiming = { duration: 280, easing: easeOutCubic };
const exitTiming = { duration: 200, easing: 'cubic-bezier(0.3, 0, 0.8, 0.6)' };
const settleTiming = { duration: 220, easing: easeOutCubic };

/** Moves a sheet and darkens the barrier behind it to match. */
export class SheetMover implements DragTarget {
  private place: number;
  private height = 1;

  constructor(
    private readonly sheet: HTMLElement,
    private readonly barrier: HTMLElement,
    private readonly places: SheetPlaces,
    /** Asks whether the sheet may close, and closes it. */
    private readonly close: () => boolean,
  ) {
    this.place = places.initial;
    halt(sheet, { transform: translation(this.place) });
  }

  get isFullyOpen(): boolean {
    return this.place === 0;
  }

  async enter(): Promise<void> {
    const below = { transform: `translateY(${this.sheet.offsetHeight}px)` };
    void moveIn(this.barrier, { keyframes: [{ opacity: 0 }], ...enterTiming });
    await moveIn(this.sheet, { keyframes: [below], ...enterTiming });
  }

  async leave(): Promise<void> {
    const below = { transform: `translateY(${this.sheet.offsetHeight}px)` };
    void moveOut(this.barrier, { keyframes: [{ opacity: 0 }], ...exitTiming });
    await moveOut(this.sheet, { keyframes: [below], ...exitTiming });
  }

  grab(): number {
    this.height = this.sheet.offsetHeight;
    const offset = new DOMMatrix(getComputedStyle(this.sheet).transform).m42;
    this.move(offset);
    return offset;
  }

  move(offset: number): void {
    this.place = offset / this.height;
    halt(this.sheet, { transform: `translateY(${offset}px)` });
    halt(this.barrier, { opacity: this.shade });
  }

  release(_offset: number, velocity: number): void {
    const place = placeAfterRelease(this.places, this.place, velocity);
    if (place !== null) {
      this.settle(place);
    } else if (!this.close()) {
      this.settle(this.places.initial);
    }
  }

  settle(place: number): void {
    this.place = place;
    moveTo(this.sheet, { transform: translation(place) }, settleTiming);
    moveTo(this.barrier, { opacity: this.shade }, settleTiming);
  }

  /** Full until the sheet is lower than where it opened. */
  private get shade(): number {
    return Math.min(1, (1 - this.place) / (1 - this.places.initial));
  }
}

function translation(place: number): string {
  return place === 0 ? 'none' : `translateY(${place * 100}%)`;
}
