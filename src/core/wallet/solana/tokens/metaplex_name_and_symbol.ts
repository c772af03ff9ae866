interface TokenName {
  readonly name: string;
  readonly symbol: string;
}

const metadataMark = 4;
/** After the mark, the authority and the mint. */
const nameOffset = 65;
const longestText = 200;

/** Reads the account in which the issuer of an older token has written its name. */
export function metaplexNameAndSymbol(bytes: Uint8Array): TokenName | null {
  if (bytes[0] !== metadataMark) {
    return null;
  }
  const name = textAt(bytes, nameOffset);
  const symbol = name && textAt(bytes, name.end);
  return symbol ? { name: name.text, symbol: symbol.text } : null;
}

function textAt(bytes: Uint8Array, offset: number): { readonly text: string; readonly end: number } | null {
  const start = offset + 4;
  if (bytes.length < start) {
    return null;
  }
  const length = new DataView(bytes.buffer, bytes.byteOffset).getUint32(offset, true);
  const end = start + length;
  if (length > longestText || end > bytes.length) {
    return null;
  }
  try {
    const text = new TextDecoder('utf-8', { fatal: true }).decode(bytes.subarray(start, end));
    return { text: text.replaceAll('\0', '').trim(), end };
  } catch {
    return null;
  }
}
