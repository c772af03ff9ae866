/*
 * Checks how copyWith builds a copy. Fields of the original come first, then the one-shot
 * defaults, then the changes that are not undefined, and later ones win. The copy gets its
 * prototype directly, without a constructor call.
 */
import { expect, test } from 'vitest';
import { Value } from './value';

class UnlockState extends Value<{ status: 'prompt' | 'unlocking'; message: string | null }> {
  get isBusy(): boolean {
    return this.status === 'unlocking';
  }
}

class Failure extends Value<{ message: string }> {}

class AuthFailure extends Failure {
  constructor(
    message: string,
    readonly retryAfterMs: number | null,
  ) {
    // This constructor takes a string, not a record of fields, so a copy made by calling it with
    // the fields would be wrong.
    super({ message });
  }
}

test('a copy tells unchanged, null and a value apart, and leaves the original alone', () => {
  const state = new UnlockState({ status: 'prompt', message: 'Incorrect PIN.' });
  // An undefined change is filtered out, so the message stays; the null further down passes the
  // filter and replaces it.
  const busy = state.copyWith({ status: 'unlocking', message: undefined });
  expect(busy.isBusy).toBe(true);
  expect(busy.message).toBe('Incorrect PIN.');
  expect(busy.copyWith({ message: null }).message).toBeNull();
  expect(state).toEqual(new UnlockState({ status: 'prompt', message: 'Incorrect PIN.' }));
});

test('a copy keeps the class and the fields of a subclass with a constructor of its own', () => {
  const failure: Failure = new AuthFailure('Incorrect PIN.', 5000);
  const copy = failure.copyWith({ message: 'Wait.' });
  expect(copy).toBeInstanceOf(AuthFailure);
  // The parameter property is an own field of the instance, so it is copied although Failure
  // doesn't declare it.
  expect(copy).toMatchObject({ message: 'Wait.', retryAfterMs: 5000 });
});

test('what is said only once is gone in the next copy, unless it is said again', () => {
  class SendState extends Value<{ amount: string; error: string | null; isSent: boolean }> {
    static override readonly oneShotFields = { error: null, isSent: false };
  }
  const refused = new SendState({ amount: '5', error: null, isSent: false }).copyWith({ error: 'Too much.' });
  expect(refused.error).toBe('Too much.');
  // The change names only the amount, so error falls back to null.
  expect(refused.copyWith({ amount: '4' })).toEqual(
    new SendState({ amount: '4', error: null, isSent: false }),
  );
  // The old error has to be handed in again, since the defaults have overwritten it by the time
  // the changes are applied.
  expect(refused.copyWith({ error: refused.error, isSent: true })).toMatchObject({
    error: 'Too much.',
    isSent: true,
  });
});
