/*
 * Puts a PIN attempt limiter through failures, restarts and broken storage, with a fake clock in
 * place of real waiting. The stored state is a single variable that outlives a limiter, so calling
 * `startApp` again acts as a restart of the app. `broken` and `failure` are consulted on each
 * access, which lets a test break or mend the store while a limiter is running. After a wait
 * begins, a test must advance the clock itself, or the next attempt is refused.
 */
import { beforeEach, expect, test } from 'vitest';
import { StorageMessages } from '#/l10n/storage_messages';
import { FakeClock } from '#/platform/clock/fake_clock';
import { SecretStoreError } from '#/platform/secret_store/secret_store';
import {
  AuthException,
  type PinRetryLaterException,
  SecureStorageUnavailableException,
} from '../error/exceptions';
import { PinAttemptLimiter } from './pin_attempt_limiter';

/**
 * A check that resolves to null means the PIN didn't match. Another value means it did, and
 * `verify` hands that value on.
 */
const wrong = async () => null;
const right = async () => 'profile';

let clock: FakeClock;
let stored: string | null;
/**
 * Operations listed here throw `failure` and leave `stored` as it was.
 */
let broken: ReadonlySet<'read' | 'write' | 'clear'>;
let failure: Error;

beforeEach(() => {
  clock = new FakeClock();
  stored = null;
  broken = new Set();
  failure = new Error('locked');
});

/** The limiter of a new start of the app. */
function startApp(): PinAttemptLimiter {
  const access = (operation: 'read' | 'write' | 'clear') => {
    if (broken.has(operation)) {
      throw failure;
    }
  };
  return new PinAttemptLimiter(
    {
      read: async () => {
        access('read');
        return stored;
      },
      write: async (state) => {
        access('write');
        stored = state;
      },
      clear: async () => {
        access('clear');
        stored = null;
      },
    },
    clock,
  );
}

/**
 * Compares only the name and the remaining milliseconds, so a refusal may carry other fields.
 */
const refusal = (wait: number) =>
  expect.objectContaining({ name: 'PinRetryLaterException', wait }) as PinRetryLaterException;

test('waits grow from the fifth failure on, and a right PIN ends them', async () => {
  const limiter = startApp();
  const waits: number[] = [];
  for (let attempt = 1; attempt <= 12; attempt += 1) {
    expect(await limiter.verify(wrong)).toBeNull();
    waits.push(limiter.retryAfter / 1000);
    // Sits out the wait just imposed. Otherwise the sixth attempt would be refused and not counted
    // as a failure.
    clock.advance(limiter.retryAfter);
  }
  // The fifth failure costs 1 second and each further one doubles it, up to 16 at the ninth. The
  // tenth would give 32 and is held at 30.
  expect(waits).toEqual([0, 0, 0, 0, 1, 2, 4, 8, 16, 30, 30, 30]);
  // Twelve attempts failed, but the count stops at 10, where the longest wait is already reached.
  expect(stored).toBe('{"version":1,"failures":10}');

  expect(await limiter.verify(right)).toBe('profile');
  expect([limiter.retryAfter, stored]).toEqual([0, null]);
});

test('during a wait even the right PIN is refused, at no charge', async () => {
  stored = '{"version":1,"failures":4}';
  const limiter = startApp();
  await limiter.verify(wrong);
  clock.advance(400);
  // The fifth failure set a wait of 1000 ms, of which 400 have passed. The count remains 5, so
  // impatience doesn't lengthen the wait.
  await expect(limiter.verify(right)).rejects.toEqual(refusal(600));
  expect(stored).toBe('{"version":1,"failures":5}');
  clock.advance(600);
  expect(await limiter.verify(right)).toBe('profile');
});

test('a restart gives no free guess, neither after a failure nor in the middle of a check', async () => {
  stored = '{"version":1,"failures":5}';
  const first = startApp();
  // Only the count is stored, not when the wait began, so a new start imposes the full second for
  // 5 failures again.
  await expect(first.verify(right)).rejects.toEqual(refusal(1000));
  clock.advance(1000);
  // This check never settles, like an app killed halfway. The count must still rise to 6, which
  // shows that an attempt is charged before its check ends.
  void first.verify(() => new Promise(() => {}));
  await expect.poll(() => stored).toBe('{"version":1,"failures":6}');

  const second = startApp();
  // No wait is known until the first attempt has read the store. That attempt is then refused for
  // the 2 seconds that 6 failures cost.
  expect(second.retryAfter).toBe(0);
  await expect(second.verify(right)).rejects.toEqual(refusal(2000));
});

// The count must be a whole number from 0 to 10 under version 1. What can't be understood is taken
// as 10, so damaging the state gains nothing.
test.each([
  '{"version":1,"failures":11}',
  '{"version":1,"failures":-1}',
  '{"version":1,"failures":"0"}',
  '{"version":2,"failures":0}',
  '{"version":1}',
  'null',
  '',
])('a stored state of %j counts as the most failures', async (state) => {
  stored = state;
  const limiter = startApp();
  await expect(limiter.verify(right)).rejects.toEqual(refusal(30_000));
  clock.advance(30_000);
  await limiter.verify(wrong);
  expect(limiter.retryAfter).toBe(30_000);
});

test('a store that fails slows every guess down but never locks the owner out', async () => {
  broken = new Set(['read', 'write', 'clear']);
  const limiter = startApp();
  await expect(limiter.verify(right)).rejects.toEqual(refusal(30_000));
  clock.advance(30_000);
  await limiter.verify(wrong);
  expect(limiter.retryAfter).toBe(30_000);
  clock.advance(30_000);
  // The store is still broken, but after the wait the check runs and a right PIN is accepted.
  expect(await limiter.verify(right)).toBe('profile');
  expect(limiter.retryAfter).toBe(0);
  await limiter.verify(wrong);
  // The success cleared the wait but not the distrust of the store: one wrong PIN costs the full
  // 30 seconds again, not the nothing that a first failure costs otherwise.
  expect(limiter.retryAfter).toBe(30_000);
});

test('an attempt that can not be stored is refused before its check', async () => {
  const limiter = startApp();
  await limiter.verify(wrong);
  broken = new Set(['write']);
  // Fails the test if it is called, since the refusal has to come before the PIN is looked at.
  const check = () => expect.unreachable('checked');
  await expect(limiter.verify(check)).rejects.toEqual(refusal(30_000));
});

test.each([
  ['ENOSPC', StorageMessages.diskFull],
  ['KeyMissing', StorageMessages.keyMissing],
  ['EREMOTEIO', StorageMessages.secretsOutOfReach],
])(
  'a device that refuses with %s is named as the reason, until it takes the count again',
  async (code, reason) => {
    const limiter = startApp();
    const refused = new SecretStoreError(code);
    failure = refused;
    broken = new Set(['write']);
    const refusedFor = (wait: number) =>
      expect.objectContaining({ wait, message: reason, deviceTrouble: reason });
    await expect(limiter.verify(right)).rejects.toEqual(refusedFor(30_000));
    clock.advance(30_000);
    // Here the check itself fails, and the device's refusal is only the cause inside another
    // error. The same reason must still be found.
    const unreadable = new SecureStorageUnavailableException('unreadable', { cause: refused });
    await expect(limiter.verify(() => Promise.reject(unreadable))).rejects.toEqual(refusedFor(30_000));
    clock.advance(30_000);
    broken = new Set();
    // This attempt can be stored again, so the next refusal no longer blames the device.
    expect(await limiter.verify(wrong)).toBeNull();
    await expect(limiter.verify(right)).rejects.toMatchObject({ deviceTrouble: null });
  },
);

test('a check that fails stays charged', async () => {
  const limiter = startApp();
  const locked = limiter.verify(() => Promise.reject(new Error('secure storage is locked')));
  await expect(locked).rejects.toEqual(new AuthException('Unable to check your PIN. Please try again.'));
  // The charge was made beforehand and only a right PIN takes it back. An error says nothing about
  // the PIN, so the count stays at 1.
  expect(stored).toBe('{"version":1,"failures":1}');
});

// With `verify` the same answer would clear the count. Here it stays, so asking repeatedly whether
// a PIN is taken can't be used to guess for free.
test('a question whether a PIN is taken stays charged whatever the answer', async () => {
  const limiter = startApp();
  expect(await limiter.consume(right)).toBe('profile');
  expect(stored).toBe('{"version":1,"failures":1}');
});

test('during a check another one is refused and credential changes wait, each for the one before', async () => {
  const limiter = startApp();
  const steps: string[] = [];
  const answer = Promise.withResolvers<string | null>();
  // The pause between the two steps gives an overlapping change the chance to begin too early,
  // which the final order would reveal.
  const change = (name: string) => async () => {
    steps.push(`${name} begins`);
    await Promise.resolve();
    steps.push(`${name} ends`);
  };

  const check = limiter.verify(() => answer.promise);
  // A second check is turned away at once and not queued, unlike the credential changes below.
  await expect(limiter.verify(right)).rejects.toEqual(
    new AuthException('A PIN check is already in progress. Please try again.'),
  );
  const changes = [
    limiter.replaceCredentials(change('first')),
    limiter.replaceCredentials(change('second'), { resetBudget: false }),
  ];
  await Promise.resolve();
  expect(steps).toEqual([]);
  answer.resolve(null);
  expect(await check).toBeNull();
  await Promise.all(changes);
  expect(steps).toEqual(['first begins', 'first ends', 'second begins', 'second ends']);
});

test('new credentials clear the failures unless told otherwise or not written', async () => {
  const limiter = startApp();
  await limiter.verify(wrong);
  const charged = stored;
  await limiter.replaceCredentials(async () => {}, { resetBudget: false });
  // The error of the failed change reaches the caller unaltered, and the old count stays because
  // the old credentials are still in force.
  await expect(limiter.replaceCredentials(() => Promise.reject(new Error('full')))).rejects.toThrow('full');
  expect(stored).toBe(charged);
  await limiter.replaceCredentials(async () => {});
  expect(stored).toBeNull();
});
