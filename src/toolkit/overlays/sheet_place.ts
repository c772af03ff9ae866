import type { SheetSizes } from './sheet_options';

/**
 * Where a sheet can rest. A place is the share of its own height that it is pulled down by: 0 is fully open, 1 is
 * out of sight.
 */
export interface SheetPlaces {
  readonly initial: number;
  readonly lowest: number;
}

const flingPxPerMs = 0.7;

export function placesOf(sizes: SheetSizes | undefined): SheetPlaces {
  return sizes
    ? { initial: 1 - sizes.initial / sizes.max, lowest: 1 - sizes.min / sizes.max }
    : { initial: 0, lowest: 0 };
}

/** Where a released sheet goes, or null when it closes. `velocity` in pixels per millisecond, down is positive. */
export function placeAfterRelease(places: SheetPlaces, place: number, velocity: number): number | null {
  if (velocity < -flingPxPerMs) {
    return 0;
  }
  if (velocity > flingPxPerMs) {
    return place < places.initial ? places.initial : null;
  }
  if (place <= places.lowest) {
    return place;
  }
  return place - places.lowest < (1 - places.lowest) / 2 ? places.lowest : null;
}
