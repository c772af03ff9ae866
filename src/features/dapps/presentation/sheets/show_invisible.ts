/** They turn what follows around, so that people read something else than what stands there. */
const turning = /[\u061c\u200e\u200f\u202a-\u202e\u2066-\u2069]/g;

/** A text of strangers, as it really is: what would change the reading direction is written out. */
export function showInvisible(text: string): string {
  return text.replace(
    turning,
    (mark) => `[U+${mark.charCodeAt(0).toString(16).toUpperCase().padStart(4, '0')}]`,
  );
}
