import { expect, test } from 'vitest';
import type { ZcashEngineTransaction, ZcashPool } from '#/platform/engines/zcash_calls';
import { nativeAsset } from '../../assets/native_asset';
import { CoinType } from '../../coins/coin_type';
import { spendBreakdown } from './spend_breakdown';
import { zcashTestTip as tip } from './testing/fake_zcash_engine';
import { zcashTestWallet } from './testing/zcash_test_wallet';
import { zcashTransferFrom } from './zcash_transfer_from';

const record: ZcashEngineTransaction = {
  row: 1,
  txid: 'ab'.repeat(32),
  height: 100,
  time: 1_700_000_000,
  value: -110n,
  memo: '',
  isPoolMigration: false,
};
const own = new Set(['own']);
const part = (pool: ZcashPool, value: bigint) => ({ pool, value });
const paid = (pool: ZcashPool, value: bigint, address: string) => ({ pool, value, address });

const payment = {
  spends: [part(2, 200n)],
  notes: [part(3, 90n)],
  outputs: [paid(3, 100n, 'x'), paid(3, 90n, 'own')],
};
const shield = { spends: [part(0, 200n)], notes: [part(2, 190n)], outputs: [paid(2, 190n, 'own')] };

test.each([
  ['a payment', payment, {}, { amount: 100n, feeAtomic: 10n, privacy: 'shielded', purpose: null }],
  ['one without details', null, {}, { amount: 110n, feeAtomic: null, privacy: null, purpose: null }],
  [
    'one whose details do not add up',
    { ...payment, outputs: [paid(0, 200n, 'x')] },
    {},
    { amount: 110n, feeAtomic: null, privacy: 'mixed' },
  ],
  ['a shield', shield, { value: -10n }, { amount: 0n, feeAtomic: 10n, privacy: 'mixed', purpose: 'shield' }],
  [
    'a payment to oneself',
    { ...shield, spends: [part(2, 200n)] },
    { value: -10n },
    { amount: 0n, purpose: 'selfTransfer' },
  ],
  [
    'a receipt',
    { spends: [], notes: [part(0, 5n)], outputs: [] },
    { value: 5n, height: 0, time: 0 },
    { amount: 5n, incoming: true, privacy: 'transparent', confirmations: 0, timestamp: new Date(9) },
  ],
  [
    'a migration',
    shield,
    { isPoolMigration: true },
    { comment: 'Pool migration (ZIP 318)', privacy: 'shielded', purpose: 'poolMigration' },
  ],
  ['a block above the wallet', null, { height: 101 }, { confirmations: 0 }],
])('%s', (_case, details, given, row) => {
  const breakdown = details && spendBreakdown(details, own);
  const transfer = zcashTransferFrom({
    breakdown,
    record: { ...record, ...given },
    tipHeight: 100,
    now: new Date(9),
  });
  expect(transfer).toMatchObject({
    confirmations: record.height === 100 && !('height' in given) ? 1 : 0,
    ...row,
  });
});

async function openWallet() {
  const parts = await zcashTestWallet();
  parts.engine.answers.balance = [0n, 0n, 0n, 1_000n];
  parts.engine.answers.notes = [{ pool: 3, height: tip, value: 1_000n, isLocked: false }];
  await parts.wallet.open();
  const balance = async () => {
    const { total, unlocked } = (await parts.wallet.getBalances()).get(nativeAsset(CoinType.zcash).id) ?? {};
    return [total, unlocked];
  };
  const history = async () => (await parts.wallet.getTransfersPage({ limit: 10, offset: 0 })).transfers;
  return { ...parts, balance, history };
}

test('what waits to be mined shows in history and balance until the engine knows it', async () => {
  const { balance, engine, history, wallet } = await openWallet();
  await wallet.startSync();
  const emitted = new Promise<void>((resolve) => void wallet.syncStatus.listen(() => resolve()));
  const tell = (txid: string, amount: bigint, notes: readonly bigint[], account = 1) =>
    engine.tell('mempool', {
      kind: 'transaction',
      txid,
      amounts: [{ account, amount }],
      notes: notes.map((value) => ({ account, value, memo: value > 1n ? 'hello' : '' })),
    });
  await emitted;
  await wallet.syncNow();
  tell('a'.repeat(64), 70n, [1n, 69n]);
  tell('b'.repeat(64), -200n, [-1_000n, 800n]);
  tell('c'.repeat(64), 0n, [-5n, 5n]);
  tell('d'.repeat(64), 9n, [9n], 2);
  expect(await balance()).toEqual([870n, 870n]);
  const rows = (await history()).map(({ amount, comment, incoming }) => [amount, comment, incoming]);
  expect(new Set(rows)).toEqual(
    new Set([
      [70n, 'hello', true],
      [200n, 'hello', false],
    ]),
  );

  engine.answers.balance = [0n, 0n, 0n, 1_070n];
  engine.answers.transactions = [{ ...record, txid: 'a'.repeat(64), height: tip, value: 70n }];
  await wallet.syncNow();
  expect(await balance()).toEqual([870n, 870n]);
  expect(await history()).toHaveLength(2);
  // A spend that was never mined is forgotten when it can't be any more, a receipt much earlier.
  engine.answers.chainHeight = tip + 121;
  engine.answers.scannedHeight = tip + 121;
  await wallet.syncNow();
  expect(await balance()).toEqual([1_070n, 1_000n]);
  await wallet.close();
});

test('what a payment has cost is not called its fee for good because a server has not told its recipient', async () => {
  const { engine, history, wallet } = await openWallet();
  const scanned = { ...payment, outputs: [] };
  await wallet.startSync();
  await wallet.syncNow();
  engine.answers.chainHeight = tip + 1;
  engine.does.scan = () => {
    engine.answers.scannedHeight = tip + 1;
    engine.answers.transactions = [{ ...record, height: tip + 1 }];
    engine.answers.transactionDetails = scanned;
  };
  engine.failNext('fetchTransactionDetails', new Error('connection reset'));
  await wallet.syncNow();
  engine.does.fetchTransactionDetails = () => {
    engine.answers.transactionDetails = { ...scanned, outputs: [paid(3, 100n, 'x')] };
  };
  await wallet.syncNow();
  expect(await history()).toMatchObject([{ amount: 100n, feeAtomic: 10n, purpose: null }]);
  await wallet.close();
});

test('after a read that failed, the next one asks again', async () => {
  const { balance, engine, wallet } = await openWallet();
  engine.answers.notes = [{ pool: 0, height: tip, value: 900n, isLocked: false }];
  await wallet.stageShield();
  engine.answers.notes = [];
  engine.failNext('notes', new Error('busy'));
  await expect(balance()).rejects.toThrow('Zcash notes: busy');
  expect(await balance()).toEqual([1_000n, 0n]);
});

test('pages hold ten rows', async () => {
  const { engine, wallet } = await openWallet();
  engine.answers.transactions = Array.from({ length: 25 }, (_, row) => ({
    ...record,
    row,
    txid: `${row}`,
    height: row === 3 ? 0 : 1_000 + row,
  }));
  await wallet.syncNow();
  const pages = await Promise.all(
    [0, 10, 20, 30].map((offset) => wallet.getTransfersPage({ limit: 99, offset })),
  );
  expect(pages.map(({ hasOlder, transfers }) => [transfers.length, hasOlder])).toEqual([
    [10, true],
    [10, true],
    [5, false],
    [0, false],
  ]);
  expect(pages[0]?.transfers.slice(0, 2).map(({ txId }) => txId)).toEqual(['3', '24']);
});
