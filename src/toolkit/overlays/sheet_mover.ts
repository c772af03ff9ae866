/*
 * Turns the pixels of a drag into a place, the share of the sheet's height it is pulled down by,
 * and derives both the sheet's transform and the barrier's opacity from it. grab stops a running
 * motion where it stands, move follows, and release asks placeAfterRelease for the goal or tries
 * to close. During a motion the stored place is already the goal, while the offset is what shows
 * on screen.
 */
import { easeOutCubic, moveIn } from '../navigation/motion';
import type { DragTarget } from './drag_gesture';
import { placeAfterRelease, type SheetPlaces } from './sheet_place';

/** Moves a sheet with the finger and darkens the barrier behind it to match. */
export class SheetMover implements DragTarget {
  readonly #sheet: HTMLElement;
  readonly #barrier: HTMLElement;
  readonly #places: SheetPlaces;
  readonly #close: () => boolean;
  #place = 0;

  /** `close` asks whether the sheet may close, and closes it. */
  constructor(sheet: HTMLElement, barrier: HTMLElement, places: SheetPlaces, close: () => boolean) {
    this.#sheet = sheet;
    this.#barrier = barrier;
    this.#places = places;
    this.#close = close;
    this.#rest(places.initial);
  }

  grab(): number {
    // Has to be read before the motions are cancelled: without them the sheet would jump to the
    // place it was heading for.
    const offset = this.#offset;
    for (const animation of [...this.#sheet.getAnimations(), ...this.#barrier.getAnimations()]) {
      animation.cancel();
    }
    this.move(offset);
    return offset;
  }

  move(offset: number): void {
    this.#rest(offset / this.#sheet.offsetHeight);
  }

  release(velocity: number): void {
    const place = placeAfterRelease(this.#places, this.#place, velocity);
    if (place !== null) {
      this.#settle(place);
    } else if (!this.#close()) {
      // A refused close leads back to where the sheet opened, not to where the drag began.
      this.#settle(this.#places.initial);
    }
  }

  open(): void {
    if (this.#place > 0) {
      this.#settle(0);
    }
  }

  /** Pixels below fully open, in the middle of a motion too. */
  get #offset(): number {
    return new DOMMatrix(getComputedStyle(this.#sheet).transform).m42;
  }

  #settle(place: number): void {
    // Taken before the new place is written, or the motion would start at its own goal.
    const away = { transform: `translateY(${this.#offset}px)` };
    this.#rest(place);
    void moveIn(this.#sheet, { away, duration: 220, easing: easeOutCubic });
  }

  #rest(place: number): void {
    this.#place = place;
    this.#sheet.style.transform = `translateY(${place * 100}%)`;
    // For a sheet that opens at 0.4, place 0.7 gives 0.3 / 0.6, half the opacity; at 0.2 the
    // result is capped at 1.
    this.#barrier.style.opacity = String(Math.min(1, (1 - place) / (1 - this.#places.initial)));
  }
}
