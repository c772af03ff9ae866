/*
 * Runs wallet switches through the repository of a faked app, on a fake clock, and checks results,
 * open wallets, files and the perf.switch log lines. Each test starts with one stored wallet per
 * coin, named like "zano_1", and an app unlocked by PIN. Tests shape the wallets that a switch
 * builds through app.build.prepare, which runs before the wallet is opened, and find them in
 * app.wallets in the order they were built. Time moves only when a test advances it, so limits can
 * be checked to the millisecond.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { WalletMessages } from '#/l10n/wallet_messages';
import { CoinType } from '../../coins/coin_type';
import { WalletException } from '../../error/exceptions';
import { WalletFailure } from '../../error/failures';
import { fail, ok } from '../../error/result';
import { AppLogger } from '../../utils/logger';
import { EngineStoppedSyncStatus, FailedSyncStatus } from '../../wallet/sync_status';
import { FakeLifecycleWallet } from '../../wallet/testing/fake_lifecycle_wallet';
import { newWalletLife } from '../testing/new_wallet_life';

const { zano, monero, tron } = CoinType;
/**
 * toEqual compares content and not class, so a plain WalletFailure can stand for the refusal and
 * lock failures that the code returns.
 */
const notOpened = fail(new WalletFailure("Couldn't open that wallet. Please try again."));
const locked = fail(new WalletFailure('The app locked before the wallet opened. Unlock it to continue.'));
const busy = fail(
  new WalletFailure(
    'The wallet switch is still stopping the previous scan. Your funds are safe. Please try again in a moment.',
  ),
);

let app: ReturnType<typeof newWalletLife>;
let log: string[];

beforeEach(async () => {
  vi.useFakeTimers();
  log = [];
  AppLogger.init(({ message }) => log.push(message));
  app = newWalletLife();
  for (const coin of [zano, monero, tron]) {
    await app.addStored(coin);
  }
  // Without a PIN entry, a switch to a wallet that is not open would be refused.
  app.session.recordPinEntered(app.session.lockGeneration);
});
afterEach(() => {
  vi.useRealTimers();
  AppLogger.init();
});

const perfLines = () => log.filter((line) => line.startsWith('perf.switch'));

/**
 * Puts a wallet straight into the session without building it through the app, so it does not
 * count in app.wallets.
 */
function openWallet(coin: CoinType): FakeLifecycleWallet {
  const wallet = FakeLifecycleWallet.opened(coin);
  app.session.begin(`${coin.name}_1`, wallet);
  return wallet;
}

/**
 * The work has already begun when its promise gets here; running the timers until none is left
 * carries it to its end.
 */
async function settled<T>(work: Promise<T>): Promise<T> {
  await vi.runAllTimersAsync();
  return work;
}

/**
 * Moves the clock by an exact amount, for work that must end by then. With 0 it lets through what
 * needs no waiting.
 */
async function settledAt<T>(delayMs: number, work: Promise<T>): Promise<T> {
  await vi.advanceTimersByTimeAsync(delayMs);
  return work;
}

test('a switch opens the target from its own file and remembers it; the open wallet is no target', async () => {
  const previous = openWallet(tron);
  // tron_1 is open already, so this succeeds early: no wallet is built and no perf line is
  // written.
  expect(await settled(app.repository.switchToWallet('tron_1'))).toEqual(ok());
  expect([app.wallets, perfLines()]).toEqual([[], []]);

  const locations: unknown[] = [];
  app.build.prepare = (_, location) => locations.push(location);
  expect(await settled(app.repository.switchToWallet('monero_1'))).toEqual(ok());
  expect(locations).toEqual([
    { coin: monero, path: expect.stringMatching(/\/wallet_monero_1$/), password: 'password of monero_1' },
  ]);
  expect(previous.calls).toEqual([['closeForSwitch']]);
  expect(app.wallets[0]?.calls).toEqual([['open'], ['startSync']]);
  expect(app.session.wallet).toBe(app.wallets[0]);
  expect(app.device.preferences.getString('active_wallet_id')).toBe('monero_1');
  // The laps also prove the order of the steps: the old wallet is released before the new one
  // opens, and the session is remembered last.
  expect(perfLines()).toEqual([
    expect.stringMatching(
      /^perf\.switch tron->monero ok total=\d+ms keychain=\d+ms path=\d+ms release=\d+ms autoPick=\d+ms open=\d+ms startSync=\d+ms begin=\d+ms$/,
    ),
  ]);
});

test('the open wallet is opened anew when its engine has stopped, and not for a node that fails', async () => {
  const stopped = openWallet(monero);
  // Reopening the wallet that is already open skips the PIN check, which this line puts to the
  // test.
  app.session.recordPinCleared(); // It was open already.
  // A failed sync is not a stopped engine, so the switch answers ok and the same wallet object
  // stays.
  stopped.emit(new FailedSyncStatus('no route'));
  expect(await settled(app.repository.switchToWallet('monero_1'))).toEqual(ok());
  expect(app.session.wallet).toBe(stopped);

  stopped.emit(new EngineStoppedSyncStatus('The wallet engine has stopped'));
  expect(await settled(app.repository.switchToWallet('monero_1'))).toEqual(ok());
  expect(stopped.isClosed).toBe(true);
  expect(app.session.wallet).toBe(app.wallets[0]);
});

// The arrangements are functions because the table is read before beforeEach has made the app. The
// first three rows are refused in switchWallet and the last at the missing password, before the
// session is released or a perf line is logged.
test.each<[string, string, () => void, string]>([
  ['no PIN', 'tron_1', () => app.session.recordPinCleared(), "Couldn't open that wallet. Please try again."],
  ['a deletion', 'tron_1', () => app.session.beginDeleting('tron_1'), 'This wallet is being deleted.'],
  ['no record', 'tron_9', () => {}, 'No saved wallet found.'],
  [
    'no password',
    'tron_1',
    () => app.device.secretStore.secrets.delete('wallet_password_tron_1'),
    'No saved wallet for this network.',
  ],
])('refused for %s, with the open wallet left alone', async (_, walletId, arrange, sentence) => {
  const previous = openWallet(zano);
  arrange();
  expect(await settled(app.repository.switchToWallet(walletId))).toEqual(fail(new WalletFailure(sentence)));
  expect(app.session.wallet).toBe(previous);
  expect(perfLines()).toEqual([]);
});

test('a lost phrase comes back from its copy; without one people are told, and the open wallet stays', async () => {
  const { files } = app.device;
  // Goes to Zano first, so that the Monero wallet is not open while its files vanish and has to be
  // opened from disk afterwards.
  const lose = async (...names: readonly string[]) => {
    await settled(app.repository.switchToWallet('zano_1'));
    await Promise.all(names.map((name) => files.delete(`/support/${name}`)));
    return settled(app.repository.switchToWallet('monero_1'));
  };
  expect(await lose()).toEqual(ok());
  // With the copy still there, the lost file is written anew from it and the switch succeeds.
  expect(await lose('wallet_monero_1.keys')).toEqual(ok());
  expect(await files.readText('/support/wallet_monero_1.keys')).toBe('wallet');
  const refusal = fail(new WalletFailure(WalletMessages.filesMissing));
  // With the copy gone too the switch is refused, and zano_1, opened at the start of lose, is
  // still the session's wallet.
  expect(await lose('wallet_monero_1.keys', 'wallet_monero_1.keys.copy')).toEqual(refusal);
  expect(app.session.walletId).toBe('zano_1');
});

test('a damaged phrase is replaced by its copy, which holds what the wallet wrote last', async () => {
  const { files } = app.device;
  const phrase = '/support/wallet_tron_1';
  // Makes opening at the phrase path fail unless the file's text starts with "wallet", so "\0"
  // plays a damaged file.
  app.build.prepare = (wallet, { path }) => {
    const open = wallet.open.bind(wallet);
    wallet.open = async () => {
      if (path === phrase && !(await files.readText(path)).startsWith('wallet')) {
        throw new WalletException('wrong password or corrupted file');
      }
      await open();
    };
  };
  // Leaves Tron before writing, so the text is on disk when the wallet is next opened.
  const reopenWith = async (text: string) => {
    await settled(app.repository.switchToWallet('zano_1'));
    await files.writeText(phrase, text);
    return settled(app.repository.switchToWallet('tron_1'));
  };
  // Two good openings with different texts show which one the copy keeps: after the damage below,
  // the later text comes back and not the first.
  await reopenWith('wallet');
  await reopenWith('wallet, from a lower height');
  expect(await reopenWith('\0')).toEqual(ok());
  expect(await files.readText(phrase)).toBe('wallet, from a lower height');

  // An engine that stumbles once says nothing about the file.
  await settled(app.repository.switchToWallet('zano_1'));
  await files.writeText(phrase, 'wallet, with all that was scanned since');
  const { prepare } = app.build;
  // Puts the former hook back on its first call, so one wallet stumbles and the next one built
  // opens normally. The newest text must survive, as restoring the older copy would lose it.
  app.build.prepare = (wallet) => {
    app.build.prepare = prepare;
    wallet.failNext('open', new WalletException('no answer'));
  };
  expect(await settled(app.repository.switchToWallet('tron_1'))).toEqual(ok());
  expect(await files.readText(phrase)).toBe('wallet, with all that was scanned since');

  // With both damaged, all stays as it was for whoever can mend it.
  await settled(app.repository.switchToWallet('zano_1'));
  await files.writeText(`${phrase}.copy`, '\0\0');
  // The two damaged texts differ in length, so the check below would notice if one file had been
  // written over the other.
  expect((await reopenWith('\0')).ok).toBe(false);
  expect([await files.readText(phrase), await files.readText(`${phrase}.copy`)]).toEqual(['\0', '\0\0']);
});

test('a Zano wallet waits for the close of a Monero wallet, a Tron wallet does not', async () => {
  // The close of the Monero wallet now hangs until closing.resolve() is called.
  const closing = openWallet(monero).holdNext('closeForSwitch');
  expect(await settledAt(0, app.repository.switchToWallet('tron_1'))).toEqual(ok());
  const toZano = app.repository.switchToWallet('zano_1');
  await vi.advanceTimersByTimeAsync(10_000);
  // The one wallet is Tron's: after ten seconds the Zano wallet has not even been built.
  expect(app.wallets).toHaveLength(1);
  closing.resolve();
  expect(await settledAt(0, toZano)).toEqual(ok());
});

test('a busy engine is asked again with the same wallet', async () => {
  app.build.prepare = (wallet) => {
    wallet.isEngineBusy = true;
    // Three retries fit a pace of about two seconds: busy at 0, 2 and 4 s, and through at 6 s,
    // after the engine came free at 5 s.
    setTimeout(() => {
      wallet.isEngineBusy = false;
    }, 5_000);
  };
  expect(await settled(app.repository.switchToWallet('zano_1'))).toEqual(ok());
  expect(app.wallets).toHaveLength(1);
  expect(perfLines()).toEqual([expect.stringMatching(/ ok .* busyRetries=3$/)]);
});

test('an engine that stays busy is given up after a minute, and the wallet is closed', async () => {
  app.build.prepare = (wallet) => {
    wallet.isEngineBusy = true;
  };
  // Sixty seconds is the whole budget of a switch, and the answer must be there at that moment.
  expect(await settledAt(60_000, app.repository.switchToWallet('zano_1'))).toEqual(busy);
  expect(app.wallets[0]?.isClosed).toBe(true);
  expect(perfLines()).toEqual([
    expect.stringMatching(/^perf\.switch none->zano engineBusy .* busyRetries=29$/),
  ]);
});

test('a wallet that takes too long is closed when it has opened after all', async () => {
  const openings: { resolve(): void }[] = [];
  app.build.prepare = (wallet) => openings.push(wallet.holdNext('open'));
  expect(await settledAt(60_000, app.repository.switchToWallet('monero_1'))).toEqual(notOpened);
  expect(perfLines()).toEqual([expect.stringContaining('none->monero timedOut')]);
  // The opening is still under way, so the wallet is not closed yet, though the caller has its
  // refusal.
  expect(app.wallets[0]?.isClosed).toBe(false);
  openings[0]?.resolve();
  await vi.advanceTimersByTimeAsync(0);
  // Once the late opening ends, the wallet is closed and does not become the session's wallet.
  expect([app.wallets[0]?.isClosed, app.session.wallet]).toEqual([true, null]);
});

test('a wallet that does not open is closed before the next one is built', async () => {
  const closings: { resolve(): void }[] = [];
  // The opening fails and the close that follows hangs, yet the caller below gets its answer
  // without any time passing.
  app.build.prepare = (wallet) => {
    wallet.failNext('open', new WalletException('damaged'));
    closings.push(wallet.holdNext('close'));
  };
  expect(await settledAt(0, app.repository.switchToWallet('monero_1'))).toEqual(notOpened);
  expect(perfLines()).toEqual([expect.stringContaining('none->monero failed')]);

  app.build.prepare = () => {};
  const retry = app.repository.switchToWallet('monero_1');
  await vi.advanceTimersByTimeAsync(1_000);
  // Still the failed wallet alone: the retry builds its own after the first has closed.
  expect(app.wallets).toHaveLength(1);
  closings[0]?.resolve();
  expect(await settled(retry)).toEqual(ok());
});

// The number says how many wallets the switch has built when the lock comes: none while the
// previous one is still closing, one in the later phases.
test.each<[string, number, (wallet: FakeLifecycleWallet) => void]>([
  ['closes the previous wallet', 0, () => {}],
  ['opens the wallet', 1, (wallet) => wallet.delayEach('open', 5_000)],
  [
    'waits for the engine',
    1,
    (wallet) => {
      wallet.isEngineBusy = true;
    },
  ],
])('the app locks while the switch %s: nothing stays open', async (_, built, prepare) => {
  // In the first row the close takes 5 s, so the lock at 1 s falls into it; in the others it ends
  // at once and the switch gets further.
  openWallet(zano).delayEach('closeForSwitch', built === 0 ? 5_000 : 0);
  app.build.prepare = prepare;
  const switching = app.repository.switchToWallet('monero_1');
  await vi.advanceTimersByTimeAsync(1_000);
  app.session.lock();
  expect(await settled(switching)).toEqual(locked);
  expect(app.session.wallet).toBeNull();
  // Every wallet built must be closed; for 0 the list must be empty, so none may be built after
  // the lock.
  expect(app.wallets.map(({ isClosed }) => isClosed)).toEqual(Array(built).fill(true));
  expect(perfLines()).toEqual([expect.stringContaining('zano->monero locked')]);
});

test('switches run one after the other, and a stuck one holds the next up for 75 seconds', async () => {
  app.build.prepare = (wallet) => wallet.delayEach('open', 3_000);
  const first = app.repository.switchToWallet('zano_1');
  const second = app.repository.switchToWallet('tron_1');
  // One millisecond before the first opening ends, the second switch has built nothing.
  await vi.advanceTimersByTimeAsync(2_999);
  expect(app.wallets.map(({ coin }) => coin)).toEqual([zano]);
  expect([await settled(first), await settled(second)]).toEqual([ok(), ok()]);
  expect(app.session.walletId).toBe('tron_1');

  // This promise never settles, so a switch to Zano hangs while it waits for the engine. The Tron
  // switch behind it does not wait for that.
  app.build.engineIdle = Promise.withResolvers<void>().promise;
  void app.repository.switchToWallet('zano_1');
  const third = app.repository.switchToWallet('tron_1');
  await vi.advanceTimersByTimeAsync(74_999);
  // These are the two wallets of the first part; the third switch has not begun.
  expect(app.wallets).toHaveLength(2);
  // The clock reaches 78,000 ms: 75,000 until the stuck switch lets go, and 3,000 for the opening.
  await vi.advanceTimersByTimeAsync(3_001);
  expect(await third).toEqual(ok());
});
