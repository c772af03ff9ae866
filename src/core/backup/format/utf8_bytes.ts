/**
 * In a buffer of its own, which can be wiped. `TextEncoder.encode` keeps the page busy four times as long with the
 * megabytes of a backup.
 */
export function utf8Bytes(text: string): Uint8Array<ArrayBuffer> {
  const encoder = new TextEncoder();
  const exact = new Uint8Array(text.length);
  if (encoder.encodeInto(text, exact).read === text.length) {
    return exact;
  }
  const roomy = new Uint8Array(text.length * 3);
  const { written } = encoder.encodeInto(text, roomy);
  const bytes = roomy.slice(0, written);
  exact.fill(0);
  roomy.fill(0, 0, written);
  return bytes;
}
