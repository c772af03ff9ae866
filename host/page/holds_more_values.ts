/** From the code 0xc4 on: how many bytes a value takes besides its content. */
const headers = [2, 3, 5, 3, 4, 6, 5, 9, 2, 3, 5, 9, 2, 3, 5, 9, 3, 4, 6, 10, 18, 2, 3, 5, 3, 5, 3, 5];
/** Kinds whose content follows: how many bytes say its length. */
const lengthBytes = new Map(
  [0xc4, 0xc5, 0xc6, 0xc7, 0xc8, 0xc9, 0xd9, 0xda, 0xdb].map((code, index) => [code, 2 ** (index % 3)]),
);

/**
 * Whether more than `limit` values are packed in a message. Each takes one byte there, or more, and up to a hundred times
 * as much once it is unpacked.
 */
export function holdsMoreValues(message: Uint8Array, limit: number): boolean {
  const view = new DataView(message.buffer, message.byteOffset, message.length);
  let values = 0;
  for (let at = 0; at < message.length && values <= limit; values += 1) {
    at += sizeAt(view, at);
  }
  return values > limit;
}

/** Of what lies in a list or map only the number is read here: its members come next. */
function sizeAt(view: DataView, at: number): number {
  const code = view.getUint8(at);
  if (code >= 0xa0 && code < 0xc0) {
    return 1 + code - 0xa0;
  }
  const header = headers[code - 0xc4] ?? 1;
  switch (lengthBytes.get(code)) {
    case 1:
      return header + view.getUint8(at + 1);
    case 2:
      return header + view.getUint16(at + 1);
    case 4:
      return header + view.getUint32(at + 1);
    default:
      return header;
  }
}
