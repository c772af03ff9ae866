// biome-ignore lint/suspicious/noControlCharactersInRegex: these are what it finds
const controls = /[\x00-\x1f\x7f-\x9f]/g;
/** They hide text, or turn the direction in which it is read. */
const invisible = /[\u00ad\u061c\u200b\u200e\u200f\u202a-\u202e\u2060-\u2064\u2066-\u2069\ufeff]/g;

/** What a page writes about itself, in one line that says what it seems to say. */
export function plainText(text: string): string {
  return text.replace(controls, ' ').replace(invisible, '').replace(/\s+/g, ' ').trim();
}
