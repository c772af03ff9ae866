import { base64urlnopad } from '@scure/base';

const maxBytes = 512;
const encoder = new TextEncoder();
const strictDecoder = new TextDecoder('utf-8', { fatal: true, ignoreBOM: true });

/** The form that a memo has in a Zcash payment link. */
export function encodeZip321Memo(text: string): string {
  return base64urlnopad.encode(encoder.encode(text));
}

/** Null when it isn't a text memo. First bytes from 0xF5 up mark other kinds; they are no UTF-8 either. */
export function decodeZip321Memo(text: string): string | null {
  try {
    const bytes = base64urlnopad.decode(text);
    return bytes.length > maxBytes ? null : strictDecoder.decode(bytes);
  } catch {
    return null;
  }
}

/** Cuts a memo to what a transaction can carry, never inside a character. `taken` bytes of it are spoken for. */
export function clampZcashMemo(text: string, taken = 0): string {
  return text.slice(0, encoder.encodeInto(text, new Uint8Array(Math.max(0, maxBytes - taken))).read);
}
