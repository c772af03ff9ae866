import { isJsonObject } from './json_object';

/**
 * The counterpart of `parseJson`: a `bigint` becomes an integer with all its digits, which `JSON.stringify` refuses.
 *
 *     writeJson({ amount: 12345678901234567890n }); // '{"amount":12345678901234567890}'
 */
export function writeJson(value: unknown): string {
  if (typeof value === 'bigint') {
    return value.toString();
  }
  if (Array.isArray(value)) {
    return `[${value.map(writeJson).join(',')}]`;
  }
  if (isJsonObject(value)) {
    const members = Object.entries(value).filter(([, member]) => member !== undefined);
    return `{${members.map(([name, member]) => `${JSON.stringify(name)}:${writeJson(member)}`).join(',')}}`;
  }
  return JSON.stringify(value) ?? 'null';
}
