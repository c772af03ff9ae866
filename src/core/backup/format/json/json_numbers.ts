import { WholeDouble } from './whole_double';

/** For fields that are doubles: a price of 20 has to be written as `20.0`. */
export function jsonDouble(value: number): number | WholeDouble {
  return Number.isSafeInteger(value) ? new WholeDouble(value) : value;
}

/** What a JSON number says, whichever of the two kinds it is. Null for anything else. */
export function numberIn(json: unknown): number | null {
  if (json instanceof WholeDouble) {
    return json.value;
  }
  return typeof json === 'number' || typeof json === 'bigint' ? Number(json) : null;
}

/** An integer that is too large for a number is a `bigint`. */
export function isJsonInteger(json: unknown): json is number | bigint {
  return typeof json === 'bigint' || isSafeJsonInteger(json);
}

export function isSafeJsonInteger(json: unknown): json is number {
  return Number.isSafeInteger(json);
}
