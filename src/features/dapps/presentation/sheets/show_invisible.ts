/** They turn what follows around, so that people read something else than what stands there. */
const turning = /[\u061c\u200e\u200f\u202a-\u202e\u2066-\u2069]/g;

/** No language piles up so many marks on a letter. Higher piles cover the lines above and below. */
const piledMarks = /(\p{M}{8})\p{M}+/gu;

/** A text of strangers, as it really is: what would change the reading direction is written out. */
export function showInvisible(text: string): string {
  return text
    .replace(turning, (mark) => `[U+${mark.charCodeAt(0).toString(16).toUpperCase().padStart(4, '0')}]`)
    .replace(piledMarks, '$1…');
}
