import type { JsonObject } from '#/core/utils/json_object';
import { firstMember } from '#/core/wallet/engine/engine_value';

const decimal = /^\s*[+-]?(?:\d+\.?\d*|\.\d+)(?:e[+-]?\d+)?\s*$/i;

/** The partner names its fields in several ways: the first name that has a value counts. */
export function firstText(json: JsonObject, ...names: readonly string[]): string | null {
  const value = firstMember(json, ...names);
  return value === null ? null : `${value}` || null;
}

export function firstNumber(json: JsonObject, ...names: readonly string[]): number | null {
  const value = firstMember(json, ...names);
  if (typeof value === 'number') {
    return value;
  }
  return decimal.test(`${value}`) ? Number(value) : null;
}
