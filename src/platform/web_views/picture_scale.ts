/** More pixels make pictures slow to come, and hardly sharper. */
const highestScale = 2;

/** Pixels of a picture for each pixel of a page's own, as this screen needs them. */
export function pictureScale(): number {
  return Math.min(highestScale, Math.max(1, Math.ceil(devicePixelRatio)));
}
