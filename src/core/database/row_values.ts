import type { SqlValue } from '#/platform/databases/databases';

/** An absent text reads as the empty one. */
export function textOf(value: SqlValue | undefined): string {
  return String(value ?? '');
}

/** An absent number reads as 0. */
export function numberOf(value: SqlValue | undefined): number {
  return Number(value ?? 0);
}
