import { parseJson } from './parse_json';

/** For texts that may hold anything, such as the answers of servers. */
export function parseJsonOrNull(text: string): unknown {
  try {
    return parseJson(text);
  } catch {
    return null;
  }
}
