import { expect, test } from 'vitest';
import { type TransferPurpose, WalletTransfer } from '../wallet_transfer';
import { withLocalRows } from './with_local_rows';

const rowOf = (txId: string, hour: number, purpose: TransferPurpose | null = null) =>
  new WalletTransfer({
    txId,
    assetId: 'ethereum:native',
    amount: 1n,
    incoming: false,
    confirmations: 1,
    purpose,
    timestamp: new Date(hour * 3_600_000),
  });

test('what has failed stays where it belongs when newer payments come in', () => {
  const local = [rowOf('waits', 2), rowOf('failed', 5, 'failed'), rowOf('failed before', 1, 'failed')];
  const rows = withLocalRows(local, [rowOf('new', 8), rowOf('old', 3)]);
  expect(rows.map(({ txId }) => txId)).toEqual(['waits', 'new', 'failed', 'old', 'failed before']);
});
