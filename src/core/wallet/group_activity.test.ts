import { expect, test } from 'vitest';
import { zanoAssetId } from '../assets/zano_asset_id';
import type { ActivityItem } from './activity_item';
import { groupActivity } from './group_activity';
import { WalletTransfer } from './wallet_transfer';

/** "t1 in btc 5" or "t1 out zano 3 fee 3"; "-" stands for no transaction id. */
function leg(text: string): WalletTransfer {
  const [txId = '', direction, asset = '', amount = '', , fee] = text.split(' ');
  return new WalletTransfer({
    txId: txId === '-' ? '' : txId,
    assetId: { zano: zanoAssetId, none: '' }[asset] ?? asset,
    amount: BigInt(amount),
    incoming: direction === 'in',
    confirmations: 1,
    timestamp: new Date(0),
    feeAtomic: fee === undefined ? null : BigInt(fee),
  });
}

function describe({ kind, transfer, counterpart, feeLeg }: ActivityItem): string {
  const fee = feeLeg ? ` fee ${feeLeg.amount}` : '';
  return `${kind} ${transfer.amount}${counterpart ? ` for ${counterpart.amount}` : ''}${fee}`;
}

test.each([
  ['nothing', [], []],
  ['a swap', ['t in zano 9', 't out usd 4'], ['swapped 9 for 4']],
  [
    'a swap with its fee, whatever the order',
    ['t out zano 3 fee 3', 't out usd 4 fee 3', 't in zano 9'],
    ['swapped 9 for 4 fee 3'],
  ],
  ['a token transfer with its fee', ['t out none 3 fee 3', 't out usd 4 fee 3'], ['sent 4 fee 3']],
  ['a ZANO transfer as large as its fee', ['t out zano 3 fee 3', 't out zano 5 fee 3'], ['sent 3', 'sent 5']],
  ['a transfer to oneself', ['t in zano 9', 't out none 9'], ['received 9', 'sent 9']],
  [
    'transactions in the order of their first legs, those without an id apart',
    ['a in zano 1', '- in zano 2', 'b out zano 3', '- out zano 4', 'a in zano 5'],
    ['received 1', 'received 5', 'received 2', 'sent 3', 'sent 4'],
  ],
])('%s', (_name, legs, rows) => {
  expect(groupActivity(legs.map(leg)).map(describe)).toEqual(rows);
});
