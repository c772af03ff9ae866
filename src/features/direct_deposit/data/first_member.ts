import type { JsonObject } from '#/core/utils/json_object';

const decimal = /^\s*[+-]?(?:\d+\.?\d*|\.\d+)(?:e[+-]?\d+)?\s*$/i;

/** The partner names its fields in several ways: the first name that has a value counts. */
export function firstMember(json: JsonObject, ...names: readonly string[]): unknown {
  return names.map((name) => json[name]).find((value) => value !== null && value !== undefined);
}

export function firstText(json: JsonObject, ...names: readonly string[]): string | null {
  const value = firstMember(json, ...names);
  return value === undefined ? null : `${value}` || null;
}

export function firstNumber(json: JsonObject, ...names: readonly string[]): number | null {
  const value = firstMember(json, ...names);
  if (typeof value === 'number') {
    return value;
  }
  return decimal.test(`${value}`) ? Number(value) : null;
}
