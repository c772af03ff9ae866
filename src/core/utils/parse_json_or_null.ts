import { parseJson } from './parse_json';

/** For answers of servers, which may send anything. */
export function parseJsonOrNull(text: string): unknown {
  try {
    return parseJson(text);
  } catch {
    return null;
  }
}
