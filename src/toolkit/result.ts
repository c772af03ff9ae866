/**
 * What a repository or use case answers: a value, or a failure that the user can be told.
 *
 *     const result = await getBalances.call();
 *     if (!result.ok) {
 *       return result; // fits every Result with the same kind of failure
 *     }
 *     show(result.value);
 */
export type Result<T, Failure> = Ok<T> | Failed<Failure>;

export interface Ok<T> {
  readonly ok: true;
  readonly value: T;
}

export interface Failed<Failure> {
  readonly ok: false;
  readonly failure: Failure;
}

export function ok(): Ok<void>;
export function ok<T>(value: T): Ok<T>;
export function ok(value?: unknown): Ok<unknown> {
  return { ok: true, value };
}

export function fail<Failure>(failure: Failure): Failed<Failure> {
  return { ok: false, failure };
}

/** The one place where a repository's exceptions become failures. */
export async function attempt<T, Failure>(
  run: () => Promise<T> | T,
  failureOf: (error: unknown) => Failure,
): Promise<Result<T, Failure>> {
  try {
    return ok(await run());
  } catch (error) {
    return fail(failureOf(error));
  }
}

/** For callers to whom any failure means the same: `valueOr(await canUseBiometrics.call(), false)`. */
export function valueOr<T, U>(result: Result<T, unknown>, fallback: U): T | U {
  return result.ok ? result.value : fallback;
}
