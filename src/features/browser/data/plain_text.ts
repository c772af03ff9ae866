// biome-ignore lint/suspicious/noControlCharactersInRegex: these are what it finds
const controls = /[\x00-\x1f\x7f-\x9f]/g;
/** They hide text, or turn the direction in which it is read. */
const invisible = /[\u00ad\u061c\u200b\u200e\u200f\u202a-\u202e\u2060-\u2064\u2066-\u2069\ufeff]/g;

const visible = /[^\s\u2800\p{Default_Ignorable_Code_Point}]/u;

/** What a page writes about itself, in one line that says what it seems to say. Empty when nobody would see anything of it. */
export function plainText(text: string): string {
  const plain = text.replace(controls, ' ').replace(invisible, '').replace(/\s+/g, ' ').trim();
  return visible.test(plain) ? plain : '';
}
