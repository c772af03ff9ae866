let characters: Intl.Segmenter | null = null;

/** As a person sees it: some characters are made of several code points. */
export function firstCharacter(text: string): string {
  characters ??= new Intl.Segmenter();
  const [first] = characters.segment(text);
  return first?.segment ?? '?';
}
