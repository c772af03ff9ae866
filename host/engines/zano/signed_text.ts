import { ed25519 } from '@noble/curves/ed25519.js';

/** In hexadecimal digits. */
export function writeSignedText(text: string, secretKey: Uint8Array): string {
  const signature = Buffer.from(ed25519.sign(Buffer.from(text), secretKey)).toString('hex');
  return Buffer.from(JSON.stringify({ text, signature })).toString('hex');
}

/** Null for anything but a text that the owner of this key has signed. */
export function readSignedText(hex: string, keyFor: (text: string) => Uint8Array | null): string | null {
  try {
    const { text, signature } = JSON.parse(Buffer.from(hex, 'hex').toString());
    const key = keyFor(text);
    return key && ed25519.verify(Buffer.from(signature, 'hex'), Buffer.from(text), key) ? text : null;
  } catch {
    // It has another form.
    return null;
  }
}
