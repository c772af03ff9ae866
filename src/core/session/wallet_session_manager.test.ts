/*
 * Puts fake wallets into a real WalletSessionManager and checks what it shows, whom it notifies
 * and how it closes the wallets it drops. The setup gives each test a new session, an empty log
 * and fake timers. Ending a session calls the wallet's close at once but lets it finish in the
 * background, so the tests first check the calls and then await pendingCloses or move the clock
 * before they read the log or look at who still waits.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { CoinType } from '../coins/coin_type';
import { AppLogger } from '../utils/logger';
import { FakeLifecycleWallet } from '../wallet/testing/fake_lifecycle_wallet';
import { PendingSwitch } from './pending_switch';
import { WalletSessionManager } from './wallet_session_manager';

let session: WalletSessionManager;
let log: string[];

beforeEach(() => {
  // The clock stands still unless a test moves it, which is why the log can be expected to say
  // "took=0ms" and why 25 seconds pass at once.
  vi.useFakeTimers();
  log = [];
  AppLogger.init(({ level, message }) => log.push(`${level}: ${message}`));
  session = new WalletSessionManager();
});

afterEach(() => {
  vi.useRealTimers();
  AppLogger.init();
});

const open = (coin = CoinType.monero) => FakeLifecycleWallet.opened(coin);
const toMonero = new PendingSwitch({ walletId: 'monero_2', coin: CoinType.monero });

/** Tells at any time whether the promise has resolved. */
function follow(promise: Promise<unknown> | null) {
  // An object, because the caller has to see a change that comes after the return. A null promise
  // leaves isDone false for good.
  const state = { isDone: false };
  promise?.then(() => {
    state.isDone = true;
  });
  return state;
}

test('every begin and every end raises the generation and notifies, whatever was open', () => {
  const wallet = open();
  const seen: unknown[] = [];
  // The listener reads the session during the notification, so this also proves that generation,
  // id and wallet are already set when listeners run.
  session.addListener(() => seen.push([session.generation, session.walletId, session.wallet]));
  session.begin('monero_1', wallet);
  session.begin('monero_1', wallet);
  session.clear();
  session.clear();
  session.lock();
  expect(seen).toEqual([
    [1, 'monero_1', wallet],
    [2, 'monero_1', wallet],
    [3, null, null],
    [4, null, null],
    [5, null, null],
  ]);
  // Beginning again with the same wallet must not close it, since it is still the open one. The
  // first clear closes it; the second clear and the lock find no wallet and only raise the
  // generation.
  expect(wallet.calls).toEqual([['close']]);
});

// Each row holds what ends the session, the close method the wallet should get and the reason in
// the log. Only the switch uses closeForSwitch.
test.each<[string, () => void, string, string]>([
  ['replaced', () => session.begin('zano_2', open(CoinType.zano)), 'close', 'replaced by a new session'],
  ['cleared', () => session.clear(), 'close', 'session cleared'],
  ['locked', () => session.lock(), 'close', 'session cleared'],
  ['switched', () => session.clearForSwitch(), 'closeForSwitch', 'session cleared for wallet switch'],
])(
  'a wallet that is %s closes in the background, and a failure stays there',
  async (_, end, call, reason) => {
    const wallet = open();
    wallet.failNext(call as 'close', new Error('disk full'));
    session.begin('monero_1', wallet);
    end();
    // Checked before any await: the close has started by the time the session call returns,
    // although nobody waited for it.
    expect(wallet.calls).toEqual([[call]]);
    // Resolves despite the failed close. If it rejected, a broken wallet would also fail whoever
    // waits to open the next one.
    await session.pendingCloses;
    expect(log.at(-1)).toBe(`warning: Closing the dropped wallet (${reason}) failed: Error: disk full`);
  },
);

test('a wallet that opened while the app locked is closed and never shown', async () => {
  const wallet = open();
  const token = session.lockGeneration;
  session.lock();
  // The token was read at lock generation 0 and the lock raised it to 1, so the wallet is refused
  // and the PIN isn't recorded either.
  expect(session.beginUnlessLocked(token, 'monero_1', wallet, { unlockedWith: 'pin' })).toBe(false);
  expect([session.wallet, session.unlockedWith, wallet.isClosed]).toEqual([null, 'nothing', true]);
  await session.pendingCloses;
  // The lock found no open wallet, so both lines come from the late one.
  expect(log).toEqual([
    'info: Wallet "monero_1" finished opening after the app locked; closing it.',
    'info: perf.close monero plain took=0ms',
  ]);

  const next = open();
  // A token read after the lock matches again, so the same call now opens the wallet.
  expect(session.beginUnlessLocked(session.lockGeneration, 'monero_1', next, { unlockedWith: 'pin' })).toBe(
    true,
  );
  expect([session.wallet, session.unlockedWith]).toEqual([next, 'pin']);
});

test('an open waits for the closes of its coins and of unknown coins, and for no others', async () => {
  const wallets = [open(), open(), open(CoinType.bitcoin), open(CoinType.zano)] as const;
  // Holds back the end of all four closes, so that the test decides in which order they finish.
  const [first, second, bitcoin, unknown] = wallets.map((wallet) => wallet.holdNext('close'));
  // A wallet whose coin can't be read counts as one of an unknown coin, and opens of any coin have
  // to wait for it.
  vi.spyOn(wallets[3], 'coin', 'get').mockImplementation(() => {
    throw new Error('engine gone');
  });
  // Each begin drops the wallet before it, and the clear below drops the last, which leaves four
  // closes pending.
  for (const wallet of wallets) {
    session.begin('id', wallet);
  }
  session.clear();
  // The fake counts as closed once close was called, even while its promise is still held.
  expect(wallets.every(({ isClosed }) => isClosed)).toBe(true);

  const monero = follow(session.settledFor(new Set([CoinType.monero])));
  const tron = follow(session.settledFor(new Set([CoinType.tron])));
  const all = follow(session.pendingCloses);
  // Moving the clock by nothing still lets the promise callbacks run that a resolved close has
  // queued.
  const settle = () => vi.advanceTimersByTimeAsync(0);
  second?.resolve();
  await settle();
  // The second Monero close is done, but the first still holds up monero, and the unknown coin
  // holds up both monero and tron.
  expect([monero, tron, all]).toEqual([{ isDone: false }, { isDone: false }, { isDone: false }]);
  unknown?.resolve();
  await settle();
  // Tron had nothing but the unknown coin to wait for. Monero still waits for its first wallet.
  expect([monero, tron, all]).toEqual([{ isDone: false }, { isDone: true }, { isDone: false }]);
  first?.resolve();
  await settle();
  // The Bitcoin close is left. It holds up pendingCloses but not an open of Monero.
  expect([monero, all]).toEqual([{ isDone: true }, { isDone: false }]);
  bitcoin?.resolve();
  await settle();
  expect(all).toEqual({ isDone: true });
  expect(session.pendingCloses).toBeNull();
  expect(log).toContain('info: perf.close unknown plain took=0ms');
});

test('nobody waits longer than 25 seconds for a close', async () => {
  const wallet = open();
  wallet.holdNext('close');
  session.begin('monero_1', wallet);
  session.clear();
  const settled = follow(session.settledFor(new Set([CoinType.monero])));
  // One millisecond short of the limit the open still waits; the next step reaches 25,000 and lets
  // it go on, though the close never ends.
  await vi.advanceTimersByTimeAsync(24_999);
  expect(settled.isDone).toBe(false);
  await vi.advanceTimersByTimeAsync(1);
  expect(settled.isDone).toBe(true);
  expect(log.at(-1)).toBe(
    'warning: Closing the dropped wallet (session cleared) timed out; the engine is reset on the next open.',
  );
});

test('changes have settled when the last of them ended, also by an error', async () => {
  // With no change in progress this has to resolve at once, or the test would hang here.
  await session.changesSettled();
  const first = Promise.withResolvers<string>();
  const second = Promise.withResolvers<void>();
  // Two changes overlap, so the count is 2. The end of the first brings it to 1, which wakes
  // nobody; the end of the second brings it to 0.
  const results = [session.changeSession(() => first.promise), session.changeSession(() => second.promise)];
  const settled = follow(session.changesSettled());
  first.resolve('opened');
  await expect(results[0]).resolves.toBe('opened');
  expect(settled.isDone).toBe(false);
  second.reject(new Error('wrong password'));
  await expect(results[1]).rejects.toThrow('wrong password');
  expect(settled.isDone).toBe(true);
});

test('a PIN entered before the app locked proves nothing', () => {
  const token = session.lockGeneration;
  session.lock();
  expect([session.recordPinEntered(token), session.unlockedWith]).toEqual([false, 'nothing']);
  expect([session.recordPinEntered(session.lockGeneration), session.unlockedWith]).toEqual([true, 'pin']);
  // A begin without unlockedWith keeps the proof that was recorded before the wallet opened.
  session.begin('monero_1', open());
  expect(session.unlockedWith).toBe('pin');
  session.lock();
  expect(session.unlockedWith).toBe('nothing');
});

test('a pending switch lasts until its wallet opens or the session ends for another reason', () => {
  // The listenable stays the same object for the whole session, so its value can be read again
  // after each step.
  const { pendingSwitch } = session;
  session.beginPendingSwitch(toMonero);
  session.clearForSwitch();
  session.begin('zano_1', open(CoinType.zano));
  // The pending switch leads to monero_2, so neither the begin of zano_1 nor this call with its id
  // ends it.
  session.endPendingSwitch('zano_1');
  expect(pendingSwitch.value).toBe(toMonero);
  session.begin('monero_2', open());
  expect(pendingSwitch.value).toBeNull();
  session.beginPendingSwitch(toMonero);
  // Unlike clearForSwitch, a plain clear gives up the switch as well.
  session.clear();
  expect(pendingSwitch.value).toBeNull();
});

test('a deletion is told once', () => {
  const listener = vi.fn();
  session.addListener(listener);
  // Nothing is being deleted yet, so this changes nothing and tells nobody.
  session.endDeleting();
  session.beginDeleting('monero_1');
  session.beginDeleting('monero_1');
  expect([session.isDeleting('monero_1'), session.isDeleting('zano_1')]).toEqual([true, false]);
  session.endDeleting();
  expect(session.isDeleting('monero_1')).toBe(false);
  // Told by the first beginDeleting and by the endDeleting after it; the repeated begin is silent.
  expect(listener).toHaveBeenCalledTimes(2);
});
