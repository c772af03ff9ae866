import { expect, test, vi } from 'vitest';
import { CoinType } from '../coins/coin_type';
import { WalletClosedException, WalletException } from '../error/exceptions';
import { AccountWallet } from './account_wallet';
import { PassLoop } from './sync/pass_loop';
import { ConnectingSyncStatus, NotConnectedSyncStatus, SyncedSyncStatus } from './sync_status';

/** The least that a chain writes. An account is the number of its opening. */
class LeastWallet extends AccountWallet<number> {
  readonly coin = CoinType.bitcoinCash;
  readonly opening: PromiseWithResolvers<void>[] = [];
  readonly closed: number[] = [];
  protected readonly sync = new PassLoop({
    coin: this.coin,
    periodMs: 30_000,
    nodeUrl: 'https://node.test:1',
    nodeFailover: async () => null,
    statuses: this.statuses,
    pass: async () => (this.account > 0 ? SyncedSyncStatus.instance : null),
    dropConnection: () => {},
  });

  async getAddress(): Promise<string> {
    return `address ${this.account}`;
  }

  async generate(): Promise<string> {
    this.ensureNotOpen('generate');
    await this.enter(() => this.openAccount());
    return 'a phrase';
  }

  protected async openAccount(): Promise<number> {
    const end = Promise.withResolvers<void>();
    const account = this.opening.push(end);
    await end.promise;
    return account;
  }

  protected override readonly closeAccount = vi.fn(async (account: number) => {
    this.closed.push(account);
  });
}

const refusal = 'Bitcoin Cash wallet operation attempted before open() or after close()';

test('a wallet lives once', async () => {
  const wallet = new LeastWallet();
  expect(wallet.currentSyncStatus).toBe(NotConnectedSyncStatus.instance);
  await expect(wallet.getAddress()).rejects.toEqual(new WalletClosedException(refusal));
  const created = wallet.generate();
  expect(wallet.currentSyncStatus).toBe(ConnectingSyncStatus.instance);
  wallet.opening[0]?.resolve();
  expect(await created).toBe('a phrase');
  await wallet.open();
  await expect(wallet.generate()).rejects.toEqual(
    new WalletException('generate() called on an already-open wallet'),
  );

  await wallet.startSync();
  await wallet.syncNow();
  expect(wallet.hasSyncedThisSession).toBe(true);
  const onDone = vi.fn();
  wallet.syncStatus.listen(() => {}, onDone);
  await Promise.all([wallet.close(), wallet.closeForSwitch()]);
  expect([wallet.closed, wallet.isClosed, wallet.hasSyncedThisSession]).toEqual([[1], true, false]);
  expect(onDone).toHaveBeenCalledTimes(1);
  await wallet.startSync();
  await expect(wallet.getAddress()).rejects.toThrow(refusal);
});

test('of two openings the first one to end stays', async () => {
  const wallet = new LeastWallet();
  const both = [wallet.open(), wallet.open()];
  wallet.opening[1]?.resolve();
  await both[1];
  wallet.opening[0]?.resolve();
  await both[0];
  expect(await wallet.getAddress()).toBe('address 2');
  expect(wallet.closed).toEqual([1]);
});

test('a wallet that is closed while it opens leaves nothing behind', async () => {
  const wallet = new LeastWallet();
  const opened = wallet.open();
  await wallet.close();
  wallet.opening[0]?.resolve();
  await expect(opened).rejects.toThrow(WalletClosedException);
  expect(wallet.closed).toEqual([1]);
});
