/**
 * Bytes as text and back, for what the first screen needs. Other encodings come from the library, which is loaded with the
 * pages; its first use here would bring all of it to the start.
 */
export function toBase64(bytes: Uint8Array): string {
  return btoa(String.fromCharCode(...bytes));
}

/** Throws for any text that `toBase64` never answers. */
export function fromBase64(text: string): Uint8Array<ArrayBuffer> {
  const bytes = Uint8Array.from(atob(text), (character) => character.charCodeAt(0));
  if (toBase64(bytes) !== text) {
    throw new SyntaxError('This is no base64.');
  }
  return bytes;
}

/** For passwords and ids, which may become part of an address. */
export function toBase64Url(bytes: Uint8Array): string {
  return toBase64(bytes).replaceAll('+', '-').replaceAll('/', '_');
}
