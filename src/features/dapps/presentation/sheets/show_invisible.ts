/**
 * Some turn what follows around, so that people read something else than what stands there. Others can't be seen at all.
 * Joiners and the variants of a sign stay: emoji and whole languages are written with them.
 */
const hidden = /(?!\p{Join_Control}|\p{Variation_Selector})\p{Default_Ignorable_Code_Point}/gu;

/** No language piles up so many marks on a letter. Higher piles cover the lines above and below. */
const piledMarks = /(\p{M}{8})\p{M}+/gu;

/** A text of strangers, as it really is. */
export function showInvisible(text: string): string {
  return text
    .replace(hidden, (mark) => `[U+${mark.codePointAt(0)?.toString(16).toUpperCase().padStart(4, '0')}]`)
    .replace(piledMarks, '$1…');
}
