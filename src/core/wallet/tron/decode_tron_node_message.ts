import { hexToBytes } from '@noble/hashes/utils.js';

/** Nodes write many of their messages in hexadecimal. */
export function decodeTronNodeMessage(value: unknown): string {
  const text = String(value ?? '');
  if (!/^([0-9a-f]{2})+$/i.test(text)) {
    return text;
  }
  try {
    return new TextDecoder('utf-8', { fatal: true }).decode(hexToBytes(text));
  } catch {
    return text;
  }
}
