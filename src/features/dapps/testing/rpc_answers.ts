/**
 * Turns wallet answers into plain values that a test can compare: an error becomes a pair of code
 * and message, any other answer its result. The helpers build the same pairs, so they can stand as
 * expected values.
 */
interface RpcAnswer {
  readonly result?: unknown;
  readonly error?: { readonly code: number; readonly message: string };
}

/** The result, or the code and the message of an error. */
export function answerOf({ error, result }: RpcAnswer): unknown {
  return error ? [error.code, error.message] : result;
}

export function unsupported(method: string) {
  return [4200, `The method "${method}" is not supported by this wallet.`] as const;
}

export function invalid(detail: string) {
  return [-32602, `Invalid parameters: ${detail}`] as const;
}

export const unauthorized = [
  4100,
  'The requested account and/or method has not been authorized by the user.',
] as const;

export const noWallet = [4900, 'The wallet is not available.'] as const;
