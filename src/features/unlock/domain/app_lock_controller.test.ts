/*
 * Checks when a return from the background locks and what a lock leaves behind. `background()`
 * stamps the time, the fake clock moves on and `resume()` decides; `goAwayFor` does all three. The
 * session is the real one, so its wallet, its lock generation and `unlockedWith` show the effect.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { CoinType } from '#/core/coins/coin_type';
import { WalletSessionManager } from '#/core/session/wallet_session_manager';
import { FakeLifecycleWallet } from '#/core/wallet/testing/fake_lifecycle_wallet';
import { FakeClock } from '#/platform/clock/fake_clock';
import { AppLockController } from './app_lock_controller';

/**
 * Equal to `lockAfter` in the controller, and itself long enough to lock: 119,999 ms stay open,
 * 120,000 ms do not.
 */
const limit = 120_000;
const wallet = () => FakeLifecycleWallet.opened(CoinType.bitcoin);
const onLocked = vi.fn();
let clock: FakeClock;
let session: WalletSessionManager;
let lock: AppLockController;

beforeEach(() => {
  // The mock outlives the single test, unlike the objects made anew below.
  onLocked.mockClear();
  clock = new FakeClock();
  session = new WalletSessionManager();
  lock = new AppLockController(session, clock);
  lock.onLocked.listen(onLocked);
});

function goAwayFor(milliseconds: number): boolean {
  lock.background();
  clock.advance(milliseconds);
  return lock.resume();
}

test('an open wallet stays open for less than 120 s in the background', async () => {
  session.begin('bitcoin_1', wallet());
  expect(goAwayFor(limit - 1)).toBe(false);
  expect(session.walletId).toBe('bitcoin_1');

  expect(goAwayFor(limit)).toBe(true);
  expect(session.wallet).toBeNull();
  expect(onLocked).not.toHaveBeenCalled(); // whoever asked first knows the answer
  // The event is delivered in a microtask, after `resume` has answered.
  await Promise.resolve();
  expect(onLocked).toHaveBeenCalledOnce();
  // The first return cleared the stamp, so a second one finds nothing due.
  expect(lock.resume()).toBe(false);
});

test('setting the wall clock back does not keep the app open', () => {
  session.begin('bitcoin_1', wallet());
  lock.background();
  clock.advance(limit);
  clock.setWall(0);
  expect(lock.resume()).toBe(true);
});

test('a clock that went back locks', () => {
  session.begin('bitcoin_1', wallet());
  lock.background();
  // Gives an age of -1, which the controller treats as due.
  clock.advance(-1);
  expect(lock.resume()).toBe(true);
});

test('a PIN that was right without a wallet to open is forgotten too', () => {
  // No wallet opens, but `unlockedWith` is no longer 'nothing', which is enough for `lock` to
  // answer true.
  session.recordPinEntered(session.lockGeneration);
  expect(goAwayFor(limit)).toBe(true);
  expect(session.unlockedWith).toBe('nothing');
});

test('a wallet that opened after the app had been left locks on the return', () => {
  lock.background();
  session.begin('bitcoin_1', wallet(), { unlockedWith: 'pin' });
  clock.advance(limit);
  expect(lock.resume()).toBe(true);
});

test('an unlock that still runs on the return can’t open its wallet any more', async () => {
  const token = session.lockGeneration;
  expect(goAwayFor(limit - 1)).toBe(false);
  expect(session.lockGeneration).toBe(token);

  // False because nothing was open, yet the session was locked all the same, which makes the token
  // stale.
  expect(goAwayFor(limit)).toBe(false);
  await Promise.resolve();
  expect(onLocked).not.toHaveBeenCalled();
  expect(session.beginUnlessLocked(token, 'bitcoin_1', wallet(), { unlockedWith: 'pin' })).toBe(false);
});

test.each([
  ['starts the time anew', limit - 1, false],
  ['forgives no lock that was due', limit, true],
])('a second pause without a return in between %s', (_, untilSecond, locks) => {
  session.begin('bitcoin_1', wallet());
  lock.background();
  clock.advance(untilSecond);
  // The first row is away for 120,999 ms in all, but the second `background()` stamps anew and the
  // age is 1,000. In the second row the lock is due at 120,000, the stamp stays, and the age
  // reaches 121,000.
  expect(goAwayFor(1_000)).toBe(locks);
});
