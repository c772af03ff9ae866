const bullet = '•';
const keptChars = 6;

/** Enough of a key to tell it from others. */
export function maskKey(value: string): string {
  return value.length > 16
    ? `${value.slice(0, keptChars)}${bullet.repeat(8)}${value.slice(-keptChars)}`
    : bullet.repeat(value.length);
}

/** Not even the length of a passphrase shows. */
export const maskedPassphrase = bullet.repeat(12);
