import { FormatException } from '#/toolkit/format_exception';

/** The value of a stored list. Throws a `FormatException` for anything else. */
export function jsonList(json: unknown): readonly unknown[] {
  if (!Array.isArray(json)) {
    throw new FormatException('not a JSON list');
  }
  return json;
}
