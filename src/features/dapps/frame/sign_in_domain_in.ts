import { hexDataToBytes } from './hex_data';
import type { ReadableMessage } from './readable_message';

/** With which the messages begin by which people sign in, on all chains. */
const opening = /^(?:https?:\/\/)?(.*\S)\s+wants you to sign in with your \S.* account:\s*$/;
/** In characters. No site's name is so long, and a page can send a megabyte. */
const longestOpening = 1_000;

/** For which site a message signs somebody in. Null for one that doesn't. */
export function signInDomainIn({ isHex, text }: ReadableMessage): string | null {
  // Sites also take one with a control character in it, of which people see nothing but bytes.
  const bytes = isHex ? hexDataToBytes(text.slice(0, 2 + 2 * longestOpening)) : null;
  const start = bytes ? new TextDecoder().decode(bytes) : text.slice(0, longestOpening);
  const [line = ''] = start.split('\n', 1);
  return opening.exec(line)?.[1] ?? null;
}
