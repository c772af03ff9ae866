import { Decimal } from './decimal';

/** No id, code or address is longer, and what is said to people needn't be. */
const longest = 500;

/** Null for what is no text, and for one that says nothing. Strangers write it, so it ends somewhere. */
export function rampStringFrom(value: unknown): string | null {
  return typeof value === 'string' ? value.trim().slice(0, longest) || null : null;
}

/** The same for a deposit's tag, whose absence some write as "null". */
export function rampTagFrom(value: unknown): string | null {
  const tag = rampStringFrom(value);
  return tag?.toLowerCase() === 'null' ? null : tag;
}

/** Takes numbers and texts that spell one. */
export function rampDecimalFrom(value: unknown): Decimal | null {
  const isNumeric = typeof value === 'string' || typeof value === 'number' || typeof value === 'bigint';
  return isNumeric ? Decimal.read(`${value}`) : null;
}

/** Takes ISO 8601 alone: the platform's own reader also makes dates of all sorts of words. */
export function rampTimeFrom(value: unknown): Date | null {
  const time =
    typeof value === 'string' && /^\d{4}-\d\d-\d\dT\d/.test(value.trim()) ? new Date(value.trim()) : null;
  return time && !Number.isNaN(time.getTime()) ? time : null;
}
