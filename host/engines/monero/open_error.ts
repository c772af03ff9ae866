/**
 * Why a wallet could not be opened, in the words that callers tell the damage by: the text names the keys file when that
 * is damaged, and says "input stream error" when it is the cache, which can be scanned anew.
 */
export function openError(error: unknown, name: string): string {
  const message = error instanceof Error ? error.message : String(error);
  if (/keys buffer|must load keys/.test(message)) {
    return `failed to deserialize "${name}.keys"`;
  }
  if (message.includes('does not correspond')) {
    return `file "${name}" does not correspond to "${name}.keys"`;
  }
  // By then the keys are open. A damaged cache can bring the library down, or fail in any words, such as "integer cannot be
  // represented".
  return message.includes('invalid password') ? message : `input stream error in "${name}"`;
}
