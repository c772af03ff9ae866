import type { JsonObject } from '../../../utils/json_object';
import { utf8Bytes } from '../utf8_bytes';
import { WholeDouble } from './whole_double';

/**
 * The one text of a JSON value: members sorted by their names, no blanks. Whatever the backup hashes, signs or
 * encrypts is written in this form, so it never changes.
 *
 *     canonicalJson({ b: 1, a: [true, null, new WholeDouble(2)] }); // '{"a":[true,null,2.0],"b":1}'
 *
 * Members without a value are left out. Throws a `RangeError` for what JSON can't say.
 */
export function canonicalJson(value: unknown): string {
  switch (typeof value) {
    case 'string':
      return JSON.stringify(value);
    case 'boolean':
    case 'bigint':
      return String(value);
    case 'number':
      return numberText(value);
    case 'object':
      return value === null ? 'null' : objectText(value);
    default:
      throw new RangeError(`unsupported type ${typeof value} in canonical JSON`);
  }
}

export function canonicalJsonBytes(value: unknown): Uint8Array<ArrayBuffer> {
  return utf8Bytes(canonicalJson(value));
}

function numberText(value: number): string {
  if (!Number.isFinite(value)) {
    throw new RangeError('non-finite double');
  }
  // Larger ones than a number can hold exactly are doubles: integers of that size come as a `bigint`.
  return Number.isInteger(value) && !Number.isSafeInteger(value)
    ? new WholeDouble(value).toString()
    : String(value);
}

function objectText(value: object): string {
  if (Array.isArray(value)) {
    return `[${value.map(canonicalJson).join(',')}]`;
  }
  if (value instanceof WholeDouble) {
    return value.toString();
  }
  if (value instanceof Map) {
    return membersText([...value.keys()], (name) => value.get(name));
  }
  const prototype = Object.getPrototypeOf(value);
  if (prototype !== Object.prototype && prototype !== null) {
    throw new RangeError(`unsupported type ${value.constructor.name} in canonical JSON`);
  }
  const members = value as JsonObject;
  return membersText(Object.keys(members), (name) => members[name]);
}

function membersText(names: unknown[], memberOf: (name: string) => unknown): string {
  if (!names.every((name) => typeof name === 'string')) {
    throw new RangeError('map keys must be strings');
  }
  const members: string[] = [];
  // By UTF-16 units, which is how `sort` compares by itself.
  for (const name of names.sort()) {
    const member = memberOf(name);
    if (member !== undefined) {
      members.push(`${JSON.stringify(name)}:${canonicalJson(member)}`);
    }
  }
  return `{${members.join(',')}}`;
}
