import { isJsonObject, type JsonObject } from '../../utils/json_object';

/** The first member that is there, whatever it holds. */
export function firstMember(values: JsonObject, ...names: readonly string[]): unknown {
  return names.map((name) => values[name] ?? null).find((value) => value !== null) ?? null;
}

export function textOrEmpty(value: unknown): string {
  return typeof value === 'string' ? value : '';
}

/** The objects of a list; none when it isn't one. */
export function objectsOf(list: unknown): JsonObject[] {
  return Array.isArray(list) ? list.filter(isJsonObject) : [];
}

/** The engine writes integers as numbers or as texts. Null for anything else. */
export function asOptionalBigInt(value: unknown): bigint | null {
  if (typeof value === 'bigint') {
    return value;
  }
  if (typeof value === 'number' && Number.isFinite(value)) {
    return BigInt(Math.trunc(value));
  }
  return typeof value === 'string' && /^\s*[+-]?\d+\s*$/.test(value) ? BigInt(value) : null;
}

export function asBigInt(value: unknown): bigint {
  return asOptionalBigInt(value) ?? 0n;
}

/** For heights and counts. */
export function asInt(value: unknown): number {
  return Number(asBigInt(value));
}
