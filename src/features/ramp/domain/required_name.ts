/*
 * Narrows a field of a JSON record to one of the keys of `names`, throwing an error that lists
 * those keys when the lookup gives null.
 */
import type { JsonRecord } from '#/core/utils/json_record';
import { FormatException } from '#/toolkit/format_exception';

/** One of the names, or a `FormatException`. */
export function requiredName<Name extends string>(
  record: JsonRecord,
  field: string,
  names: Readonly<Record<Name, unknown>>,
): Name {
  const name = record.nameOrNull(field, names);
  if (name === null) {
    throw new FormatException(`"${field}" is none of ${Object.keys(names).join(', ')}`);
  }
  return name;
}
