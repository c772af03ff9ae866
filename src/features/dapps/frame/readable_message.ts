import { bytesToHexData } from './hex_data';

/** How people see what they sign. */
export interface ReadableMessage {
  readonly text: string;
  /** It is no text: its bytes are shown. */
  readonly isHex: boolean;
}

/** Tabs and the ends of lines belong into a text. */
// biome-ignore lint/suspicious/noControlCharactersInRegex: these are what is looked for
const controlCharacter = /[\u0000-\u0008\u000e-\u001f]/;

export function readableMessageOf(bytes: Uint8Array): ReadableMessage {
  try {
    const text = new TextDecoder('utf-8', { fatal: true, ignoreBOM: true }).decode(bytes);
    if (!controlCharacter.test(text)) {
      return { text, isHex: false };
    }
  } catch {
    // Not UTF-8.
  }
  return { text: bytesToHexData(bytes), isHex: true };
}
