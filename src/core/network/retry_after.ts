import type { HttpFailure } from '#/platform/http/http_client';

/** The pause that a server asks for, in milliseconds. Null when it names none in seconds. */
export function retryAfterMs({ headers }: HttpFailure): number | null {
  const seconds = headers?.['retry-after']?.trim() ?? '';
  return /^\d+$/.test(seconds) ? Number(seconds) * 1_000 : null;
}
