import { FormatException } from '#/toolkit/format_exception';
import { isJsonObject } from '../../../utils/json_object';

/** The "value" of an answer, which may be null: an account that doesn't exist. */
export function answerValue(answer: unknown): unknown {
  if (!isJsonObject(answer) || !('value' in answer)) {
    throw new FormatException('Solana answer without a value');
  }
  return answer.value;
}

/** The values of accounts that were asked for in several calls, in their order. */
export function answerValues(answers: readonly unknown[]): readonly unknown[] {
  return answers.flatMap((answer) => listOf(answerValue(answer)));
}

/** The values of two accounts that were asked for together. */
export function pairIn(answer: unknown): readonly unknown[] {
  const values = answerValue(answer);
  if (!Array.isArray(values) || values.length !== 2) {
    throw new FormatException('Solana answer without both accounts');
  }
  return values;
}

export function listOf(list: unknown): readonly unknown[] {
  if (!Array.isArray(list)) {
    throw new FormatException('Solana answer without a list');
  }
  return list;
}

/** Large integers come as bigints, all others as numbers. */
export function integerOrNull(value: unknown): bigint | null {
  return typeof value === 'bigint' || Number.isInteger(value) ? BigInt(value as bigint | number) : null;
}

export function integerOf(value: unknown): bigint {
  const integer = integerOrNull(value);
  if (integer === null) {
    throw new FormatException('Solana answer is not a number');
  }
  return integer;
}

/** Nodes take no more addresses in one question. */
const mostAddresses = 10;

export function chunksOf<T>(addresses: readonly T[]): readonly (readonly T[])[] {
  const count = Math.ceil(addresses.length / mostAddresses);
  return Array.from({ length: count }, (_, chunk) =>
    addresses.slice(chunk * mostAddresses, (chunk + 1) * mostAddresses),
  );
}

export const confirmed = { commitment: 'confirmed' } as const;

/** For questions after an account's existence, balance and owner. */
export const withoutData = {
  encoding: 'base64',
  ...confirmed,
  dataSlice: { offset: 0, length: 0 },
} as const;

export const parsed = { encoding: 'jsonParsed', ...confirmed } as const;
