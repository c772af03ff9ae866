/*
 * Checks a Zano wallet's behaviour against a scripted engine, whose answers are set by method name
 * and whose calls can be held, failed or delayed. The engine records what it was asked, so that a
 * test can also show that a call was not made. All time is fake: polls and limits move on only
 * when a test advances the clock. Wallets that follow one another in a test share the engine, gate
 * and files where the handover matters, and only the files where a restart is played.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { VerifiedAssets } from '../../assets/verified_assets';
import {
  EngineBusyException,
  RpcException,
  WalletClosedException,
  WalletException,
  WalletSyncingException,
} from '../../error/exceptions';
import { BroadcastUncertainException } from '../../error/transaction_errors';
import { NoSendOptions, ZanoSendOptions } from '../chain_send_options';
import { newZanoWallet, syncedStatus } from './testing/new_zano_wallet';

/**
 * The async form also lets promise callbacks run between timers. `pass(0)` therefore lets work
 * that has begun go on without moving the clock.
 */
const pass = (ms: number) => vi.advanceTimersByTimeAsync(ms);
/**
 * Amounts are in atomic units: with ZANO's 12 decimals the fee of 10^10 is 0.01 ZANO.
 */
const order = {
  amount: 5n,
  assetId: '',
  comment: '',
  destination: 'ZxSomebody',
  fee: 10_000_000_000n,
  options: new ZanoSendOptions(),
};
const locked = new WalletException('Wallet balances and activity are unavailable while recovery scans');

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/**
 * Both answers are set before the wallet is opened, so that reads made during the opening find
 * them too.
 */
function newWallet() {
  const made = newZanoWallet();
  made.engine.answers.getWalletInfo = { wi: { address: 'ZxMine' } };
  made.engine.answers.getWalletStatus = syncedStatus;
  return made;
}

async function openedWallet() {
  const made = newWallet();
  await made.wallet.open();
  return made;
}

// In each case the request has gone out and the reply doesn't settle whether the alias was paid
// for: a status without a transaction id, no text at all, or an error. A plain failure would
// invite a second payment.
test.each([{ status: 'OK' }, '', { error: 'no connection to daemon' }])(
  'an alias may be paid for after the answer %j',
  async (answer) => {
    const { engine, wallet } = await openedWallet();
    engine.answers.send_transaction = answer;
    const registering = wallet.registerAlias({ address: 'ZxMine', alias: 'alice1' });
    await expect(registering).rejects.toThrow(BroadcastUncertainException);
  },
);

// The method asked for decides the error. A burn may have gone through unanswered, while a
// signature that never came has cost nothing and is a plain failure.
test('a web page is told apart what may have cost money', async () => {
  const { engine, wallet } = await openedWallet();
  engine.answers.send_transaction = '';
  engine.answers.sign_message = '';
  await expect(wallet.invokeRaw('burn_asset', {})).rejects.toThrow(BroadcastUncertainException);
  await expect(wallet.invokeRaw('sign_message', {})).rejects.toThrow(WalletException);
});

test('a payment during which the engine ends may have left', async () => {
  const { engine, wallet } = await openedWallet();
  engine.holdNext('send_transaction');
  const paying = wallet.submitTransfer(order).catch((error) => error);
  // The crash must come after the engine was given the transaction; only then is it unknown
  // whether the payment left.
  await vi.waitFor(() => expect(engine.names).toContain('send_transaction'));
  engine.engines.processes[0]?.crash();
  expect(await paying).toBeInstanceOf(BroadcastUncertainException);
  // The engine is gone by now, so this payment can't have left and must not be reported as
  // uncertain.
  await expect(wallet.submitTransfer(order)).rejects.not.toThrow(BroadcastUncertainException);
});

// 2^63 is one more than the largest signed 64-bit value, and -1 lies below the range allowed for a
// fee. Each order is refused before `build_transaction` is asked for, so nothing has to be undone
// in the engine.
test.each([
  [{ ...order, amount: 2n ** 63n }, 'Zano amount does not fit in a 64-bit integer'],
  [{ ...order, fee: -1n }, 'Zano fee does not fit in a 64-bit integer'],
  [{ ...order, options: new NoSendOptions() }, 'Zano transfers require ZanoSendOptions, got NoSendOptions'],
])('an order that the engine must not see stays here: %$', async (refused, message) => {
  const { engine, wallet } = await openedWallet();
  await expect(wallet.submitTransfer(refused)).rejects.toThrow(message);
  expect(engine.names).not.toContain('build_transaction');
});

test('a restored wallet shows its address at once, and what it holds when its scan has ended', async () => {
  const { engine, files, wallet } = newWallet();
  await wallet.restore({ seed: 'a seed', passphrase: 'more' });
  expect(await files.exists('/support/wallet_zano_1.scan-pending')).toBe(true);
  expect(await wallet.getAddress()).toBe('ZxMine');
  engine.answers.get_restore_info = { seed: 'a seed' };
  expect(await wallet.getRestoreInfo('')).toBe('a seed');
  // Kept as functions because each read is made twice: refused while the scan is pending, answered
  // after it.
  const reads = [
    () => wallet.getBalances(),
    () => wallet.getTransfersPage({ limit: 10, offset: 0 }),
    () => wallet.getKeyMaterial(),
    () => wallet.getWalletInfoRaw(),
    () => wallet.getRecentTxsRaw({ count: 20, offset: 0 }),
  ];
  for (const read of reads) {
    await expect(read()).rejects.toThrow(locked);
  }

  await wallet.startSync();
  // The flag doesn't fall with `startSync` itself: it is still up after 1,000 ms and down by 2,000
  // ms. The marker file goes with it, or the next open would lock the wallet again.
  await pass(1_000);
  expect(wallet.isRestoreScanActive).toBe(true);
  await pass(1_000);
  expect(wallet.isRestoreScanActive).toBe(false);
  expect(await files.exists('/support/wallet_zano_1.scan-pending')).toBe(false);
  await Promise.all(reads.map((read) => read()));
});

test('the scan of a restore is remembered when the app ends in the middle', async () => {
  const first = newWallet();
  await first.wallet.restore({ seed: 'a seed', passphrase: '' });
  // Only the files are carried over, as after a restart of the app, so the pending scan can be
  // known from the marker file alone. With the wallet info failing as well, there is no address to
  // show.
  const { engine, wallet } = newZanoWallet({ files: first.files });
  engine.failNext('getWalletInfo', new Error('a fault'));
  await wallet.open();
  expect(wallet.isRestoreScanActive).toBe(true);
  await expect(wallet.getBalances()).rejects.toThrow(locked);
  await expect(wallet.getAddress()).rejects.toThrow('snapshot is unavailable while recovery scans');
});

test('a switch to another wallet does not wait for the scan of a restore', async () => {
  const { engine, gate, files, wallet } = newWallet();
  await wallet.restore({ seed: 'a seed', passphrase: '' });
  // The clock isn't advanced here, so a switch that waited on a timer would never end. The last
  // call is `reset`, not `closeWallet`: the scan is cut off, not saved.
  await wallet.closeForSwitch();
  expect(engine.names.slice(-1)).toEqual(['reset']);
  expect(wallet.isClosed).toBe(true);
  await newZanoWallet({ engine, gate, files }).wallet.open();
});

test('a busy engine refuses to open a wallet, which can be tried again', async () => {
  const { engine, gate, files, wallet } = await openedWallet();
  const next = newZanoWallet({ engine, gate, files }).wallet;
  // The refusal must leave `next` usable: the same object opens once the first wallet has given
  // the engine back.
  await expect(next.open()).rejects.toThrow(EngineBusyException);
  await wallet.close();
  await next.open();
  await next.store();
});

test.each([
  { state: 'idle', budget: 8_000, status: {} },
  { state: 'scanning', budget: 20_000, status: { sync_speed: 5 } },
])('the engine has $budget ms to close a wallet that is $state', async ({ budget, status }) => {
  const { engine, wallet } = await openedWallet();
  engine.answers.getWalletStatus = { ...syncedStatus, ...status };
  await wallet.startSync();
  // Gives the wallet time to read the status, from which the budget follows: a `sync_speed` of 5
  // counts as scanning.
  await pass(2_000);
  engine.holdNext('closeWallet');
  let hasClosed = false;
  void wallet.close().then(() => {
    hasClosed = true;
  });
  // As `closeWallet` is held, only the budget can end the wait. For the idle wallet that means
  // still waiting at 7,999 ms and done at 8,000 ms.
  await pass(budget - 1);
  expect(hasClosed).toBe(false);
  await pass(1);
  expect(hasClosed).toBe(true);
});

test('a wallet that opens long after it was closed does not stay in the engine', async () => {
  const { engine, gate, files, wallet } = newWallet();
  // Each open takes the next answer. The first is an error, so handle 1 can come only from a
  // second attempt, and the two opens alone take 2 × 29,000 = 58,000 ms.
  const answers: object[] = [{ error: 'a fault' }, { wallet_id: 1 }, { wallet_id: 2 }];
  Object.defineProperty(engine.answers, 'open', { get: () => answers.shift() });
  engine.delayEach('init', 9_000);
  engine.delayEach('reset', 9_000);
  engine.delayEach('open', 29_000);
  const opening = wallet.open().catch((error) => error);
  await pass(0);
  const closing = wallet.close();
  // `close` has to end within this time although the opening may still be under way. In the 20,000
  // ms after it the late handle arrives, and the last call shows that it was closed at once.
  await pass(70_000);
  await closing;
  await pass(20_000);
  expect(await opening).toBeInstanceOf(WalletClosedException);
  expect(engine.calls.at(-1)).toEqual(['closeWallet', 1]);
  const next = newZanoWallet({ engine, gate, files }).wallet.open();
  await pass(60_000);
  await next;
});

// The first `store` after `generate` is skipped without asking the engine. The skip holds once
// only: the second one must reach it, or later changes would be lost.
test('a new wallet is not stored twice', async () => {
  const { engine, wallet } = newWallet();
  expect(await wallet.generate()).toBe('a new seed');
  await wallet.store();
  expect(engine.names).not.toContain('store');
  await wallet.store();
  expect(engine.names).toContain('store');
});

test('the seed is told when the long refresh ends', async () => {
  const { engine, wallet } = await openedWallet();
  engine.answers.get_restore_info = { error: { code: -1, message: 'BUSY' } };
  engine.answers.getWalletStatus = { ...syncedStatus, is_in_long_refresh: true };
  const reading = wallet.getRestoreInfo('');
  // The read outlasts 5,000 ms of BUSY answers without failing. Once the refresh is over, the seed
  // has to come within another 500 ms.
  await pass(5_000);
  engine.answers.get_restore_info = { seed: 'a seed' };
  engine.answers.getWalletStatus = syncedStatus;
  await pass(500);
  expect(await reading).toBe('a seed');
});

test.each([
  {
    ending: 'the refresh goes on',
    act: () => pass(30_000),
    error: new WalletSyncingException(
      'The wallet is still syncing with the network. Please try again in a moment.',
    ),
  },
  {
    ending: 'the wallet is closed',
    // The close and the clock run side by side, because the waiting read notices the close only as
    // time moves on.
    act: (close: () => Promise<void>) => Promise.all([close(), pass(500)]),
    error: new WalletClosedException('Wallet closed while waiting for the engine to finish its refresh'),
  },
])('nobody waits for the seed for ever when $ending', async ({ act, error }) => {
  const { engine, wallet } = await openedWallet();
  // BUSY is recognised by its message; unlike in the test before, there is no code here.
  engine.answers.get_restore_info = { error: { message: 'BUSY' } };
  engine.answers.getWalletStatus = { ...syncedStatus, is_in_long_refresh: true };
  const reading = wallet.getRestoreInfo('').catch((thrown) => thrown);
  await pass(0);
  await act(() => wallet.close());
  expect(await reading).toEqual(error);
});

test('keys are shown with the seed of another password, and without one that can not be read', async () => {
  const { engine, wallet } = await openedWallet();
  engine.answers.getWalletInfo = {
    wi: { view_sec_key: 'aa', is_watch_only: false },
    wi_extended: { seed: 'a seed', spend_private_key: 'bb' },
  };
  engine.answers.get_restore_info = { seed: 'a locked seed' };
  expect(await wallet.getKeyMaterial()).toMatchObject({ seed: 'a seed', secretViewKey: 'aa' });
  // Without a password the seed comes from the wallet info, so no second question is asked.
  expect(engine.names).not.toContain('get_restore_info');
  expect(await wallet.getKeyMaterial('pass')).toMatchObject({ seed: 'a locked seed', secretSpendKey: 'bb' });
  engine.answers.get_restore_info = { error: 'a fault' };
  // A seed that can't be read becomes the empty text, so that the keys are still shown. If the
  // wallet info itself fails, there is nothing to show and the error is passed on.
  expect(await wallet.getKeyMaterial('pass')).toMatchObject({ seed: '', secretSpendKey: 'bb' });
  engine.answers.getWalletInfo = { error: 'a fault' };
  await expect(wallet.getKeyMaterial()).rejects.toThrow(RpcException);
});

test('balances come in their order, whitelisted assets included', async () => {
  const { engine, wallet } = await openedWallet();
  const { zano, tdUsd, btcx } = VerifiedAssets;
  const balance = (asset_id: string, total: unknown, rest: object = {}) => ({
    asset_info: { asset_id, ticker: 'NEW', decimal_point: 2 },
    total,
    ...rest,
  });
  engine.answers.assets_whitelist_get = {
    own_assets: [{ asset_id: 'own', ticker: 'OWN', full_name: 'My own', decimal_point: 3 }],
    global_whitelist: [{ asset_id: btcx.id, decimal_point: 9 }],
  };
  engine.answers.getWalletInfo = {
    wi: {
      balances: [
        balance('new', '12', { unlocked: 'many' }),
        { ...balance(zano.id, 2n ** 64n, { unlocked_balance: 7 }), asset_info: { asset_id: zano.id } },
        balance('own', 5),
      ],
    },
  };
  // The verified assets come first, even with nothing held, then the others. `own` keeps the
  // ticker and decimals of its balance entry (NEW, 2), not those of the whitelist (OWN, 3). An
  // unlocked amount that is absent or no number counts as 0, and 2^64 must come through exactly.
  const balances = [...(await wallet.getBalances()).values()];
  expect(
    balances.map(({ asset, total, unlocked }) => [asset.ticker, asset.decimals, total, unlocked]),
  ).toEqual([
    ['tdUSD', 4, 0n, 0n],
    ['ZANO', 12, 2n ** 64n, 7n],
    ['BTCX', 9, 0n, 0n],
    ['NEW', 2, 5n, 0n],
    ['NEW', 2, 12n, 0n],
  ]);
  expect(balances[0]?.asset).toEqual(tdUsd);
});

test('a payment stays confirmed while no daemon answers', async () => {
  const { engine, wallet } = await openedWallet();
  engine.answers.getWalletStatus = { ...syncedStatus, current_daemon_height: 0, is_daemon_connected: false };
  engine.answers.get_recent_txs_and_info3 = { transfers: [{ txid: 'payment', amount: 1, height: 981 }] };
  const { transfers } = await wallet.getTransfersPage({ limit: 10, offset: 0 });
  // Counted from a tip of 1,000 and not from the daemon's 0: 1,000 - 981 + 1 = 20.
  expect(transfers).toMatchObject([{ confirmations: 20 }]);
});

test('with dust hidden more of the history is read, until a page is full', async () => {
  const { engine, settings, wallet } = await openedWallet();
  settings.hidesDust = true;
  const dust = { txid: 'dust', amount: 1, is_income: true };
  const payment = { txid: 'payment', amount: 10n ** 12n, is_income: true, height: 1_000 };
  const pages = [
    [...Array(3).fill(dust), ...Array(7).fill(payment)],
    [payment, payment, dust, dust],
  ];
  // A getter, so that each read takes the next page; a plain value would give the same page again.
  Object.defineProperty(engine.answers, 'get_recent_txs_and_info3', {
    get: () => ({ transfers: pages.shift() }),
  });
  // The first 10 entries leave 7 payments after 3 dust ones, so a second page is read from 20 + 10
  // = 30: offsets count the hidden entries too. It adds 2 payments, making 9, and its 4 entries
  // are fewer than the 10 asked for, so the history ends there.
  const { transfers, hasOlder } = await wallet.getTransfersPage({ limit: 10, offset: 20 });
  expect(transfers.map(({ txId, confirmations }) => [txId, confirmations])).toEqual(
    Array(9).fill(['payment', 1]),
  );
  expect(hasOlder).toBe(false);
  expect(engine.calls.slice(-2)).toMatchObject([
    ['get_recent_txs_and_info3', 1, { offset: 20, count: 10 }],
    ['get_recent_txs_and_info3', 1, { offset: 30, count: 10 }],
  ]);
});
