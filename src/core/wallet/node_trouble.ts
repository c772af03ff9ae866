import type { HttpFailure } from '#/platform/http/http_client';

const timeouts: ReadonlySet<string> = new Set(['connectTimeout', 'sendTimeout', 'receiveTimeout']);

/** The end of a sentence that tells why a node gave no answer. */
export function nodeTrouble(chain: 'Ethereum' | 'TRON', failure: HttpFailure): string {
  const { status } = failure;
  if (status === 429) {
    return `the ${chain} node is rate-limiting requests — wait a moment and try again, or switch nodes in Settings`;
  }
  if (status !== null) {
    return `the ${chain} node answered HTTP ${status} — try again, or switch nodes in Settings`;
  }
  return `the ${chain} node ${silenceOf(failure)} — check your connection or switch nodes in Settings`;
}

/** For a failure without a status. */
export function silenceOf({ kind }: HttpFailure): string {
  return timeouts.has(kind) ? 'timed out' : 'could not be reached';
}
