/*
 * Runs the gate against a real session manager and stubbed PIN checks. The tests cover how the
 * session remembers an entered PIN, how failed attempts end, and how a gate starts when it must
 * first find out whether there is a PIN.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { AuthFailure } from '#/core/error/failures';
import { fail, ok, type Result } from '#/core/error/result';
import { WalletSessionManager } from '#/core/session/wallet_session_manager';
import { PinGate } from './pin_gate';

let session: WalletSessionManager;
beforeEach(() => {
  // An entered PIN is remembered in the session, so a shared one would open the gates of later
  // tests.
  session = new WalletSessionManager();
});

const wrong = fail(new AuthFailure('Incorrect PIN.', 2_000));

test('the right PIN opens this gate and the next ones, until the app locks', async () => {
  const verifyPin = vi.fn(async () => ok());
  const gate = new PinGate({ session, verifyPin });
  expect(gate.state.status).toBe('asking');
  await gate.enter('123456');
  expect(gate.state.status).toBe('passed');
  // This gate is passed from its constructor on, because `unlockedWith` is no longer 'nothing'.
  expect(new PinGate({ session, verifyPin }).state.status).toBe('passed');
  session.lock();
  // A lock doesn't close a gate that is already open; only one built afterwards asks again.
  expect(gate.state.status).toBe('passed');
  expect(new PinGate({ session, verifyPin }).state.status).toBe('asking');
});

// Each row gives a name, the PIN check, the message that must follow and whether there is a wait.
test.each<[string, () => Promise<Result<void>>, string, boolean]>([
  ['a wrong PIN', async () => wrong, 'Incorrect PIN', true],
  [
    'a full disk',
    async () => fail(new AuthFailure('', 30_000, 'The disk is full.')),
    'The disk is full.',
    true,
  ],
  [
    'an error',
    () => Promise.reject(new TypeError('x is null')),
    'Something went wrong. Please try again.',
    false,
  ],
  [
    'a lock in the meantime',
    async () => {
      // Locks after the gate has read `lockGeneration` and before it records the PIN, so even a
      // right PIN is refused.
      session.lock();
      return ok();
    },
    'Something went wrong. Please try again.',
    false,
  ],
])('after %s the gate asks again', async (_, verifyPin, errorMessage, hasWait) => {
  const gate = new PinGate({ session, verifyPin });
  await gate.enter('123456');
  expect(gate.state).toMatchObject({ status: 'asking', errorMessage });
  expect(gate.state.cooldown !== null).toBe(hasWait);
  expect(session.unlockedWith).toBe('nothing');
});

test.each([
  ['there is no PIN', async () => false, 'passed'],
  ['there is one', async () => true, 'asking'],
  ['nobody knows', () => Promise.reject(new Error('locked')), 'asking'],
])('when %s', async (_, pinExists, status) => {
  const gate = new PinGate({ session, verifyPin: async () => ok(), pinExists });
  // With `pinExists` given, nothing is decided until `start` has run.
  expect(gate.state.status).toBe('reading');
  await gate.start();
  expect(gate.state.status).toBe(status);
});
