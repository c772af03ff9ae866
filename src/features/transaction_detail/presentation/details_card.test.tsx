// @vitest-environment happy-dom
import { cleanup, render } from '@testing-library/react';
import { afterEach, describe, expect, test } from 'vitest';
import { nativeAsset } from '#/core/assets/native_asset';
import { VerifiedAssets } from '#/core/assets/verified_assets';
import { CoinType } from '#/core/coins/coin_type';
import { groupActivity } from '#/core/wallet/group_activity';
import { WalletTransfer } from '#/core/wallet/wallet_transfer';
import { DetailsCard } from './details_card';

// Testing Library does this by itself only where `afterEach` is a global. Cards of earlier tests
// would otherwise stay in the document.
afterEach(cleanup);

/**
 * Outgoing and confirmed unless a test changes it. Months count from 0, so 2 is March, and the
 * date is local time: the expected text holds in any time zone.
 */
const transfer = (changes: Partial<WalletTransfer>) =>
  new WalletTransfer({
    txId: 'c0ffee',
    assetId: '',
    amount: 10n ** 12n,
    incoming: false,
    confirmations: 30,
    timestamp: new Date(2026, 2, 5, 15, 4),
    ...changes,
  });

/** The lines of the card by their labels, as they are read. */
function show(legs: readonly WalletTransfer[], recipient: string | null = null): Record<string, string> {
  const [item] = groupActivity(legs);
  if (!item) {
    throw new Error('There is no leg');
  }
  const { container } = render(
    <DetailsCard
      transfer={item.transfer}
      item={item}
      privatePay={null}
      recipient={recipient}
      onCopyId={() => {}}
    />,
  );
  const texts = (tag: string) => [...container.querySelectorAll(tag)].map((element) => element.textContent);
  // Labels and values are paired by place, so each `dt` needs exactly one `dd` before the next.
  // The transaction id has a second one for its copy button, which does no harm as it comes last.
  const values = texts('dd');
  return Object.fromEntries(texts('dt').map((label, index) => [label, values[index] ?? '']));
}

describe.each(CoinType.values)('$name', (coin) => {
  const native = nativeAsset(coin);
  // A thousandth of the coin: with 8 decimals it is 10^5 atomic units, which reads 0.001.
  const fee = 10n ** BigInt(coin.decimals - 3);
  const payment = { assetId: native.id, feeAtomic: fee };

  test('a payment tells to whom, how final and at what fee', () => {
    expect(show([transfer(payment)], 'Ann')).toEqual({
      To: 'Ann',
      Date: 'Mar 5, 2026, 3:04 PM',
      Status: 'Confirmed',
      Confirmations: '30',
      Asset: native.ticker,
      'Network fee': `0.001 ${native.ticker}`,
      'Transaction ID': 'c0ffee',
    });
  });

  test('a fee on what came in is shown where the record says that it was our own', () => {
    const isOwn = ['ethereum', 'tron', 'solana'].includes(coin.name);
    const lines = show([transfer({ ...payment, incoming: true })]);
    expect(lines['Network fee']).toBe(isOwn ? `0.001 ${native.ticker}` : undefined);
  });

  test('a fee that stands in the title is not told again', () => {
    expect(show([transfer({ ...payment, amount: 0n })])['Network fee']).toBeUndefined();
  });
});

test('a swap tells both sides and the fee that was paid beside them', () => {
  const { zano, tdUsd } = VerifiedAssets;
  // The ZANO leg moves exactly its own fee, so it counts as the fee and not as another side of the
  // swap. With 12 decimals, 10^10 reads 0.01; with 4 decimals, 25,000 tdUSD units read 2.5.
  const lines = show([
    transfer({ assetId: tdUsd.id, amount: 25_000n }),
    transfer({ assetId: zano.id, amount: 10n ** 10n, feeAtomic: 10n ** 10n }),
    transfer({ assetId: VerifiedAssets.ethx.id, amount: 1_234_000_000n, incoming: true }),
  ]);
  expect(lines).toMatchObject({ Sent: '2.5 tdUSD', 'Network fee': '0.01 ZANO' });
  expect(lines).not.toHaveProperty('Asset');
});

// U+FFFD stands for bytes that could not be decoded. A Zcash memo is shown even so, while such a
// comment elsewhere is left out.
test.each([
  ['zcash:native', 'paid', { Memo: 'paid' }],
  ['zcash:native', '\uFFFDx', { Memo: '\uFFFDx' }],
  ['', 'paid', { Comment: 'paid' }],
  ['', '\uFFFDx', {}],
])('of %s the comment "%s" shows as %o', (assetId, comment, expected) => {
  const { Memo, Comment } = show([transfer({ assetId, comment })]);
  // The expected line replaces one of the two undefined ones, so text under the wrong label fails
  // as well.
  expect({ Memo, Comment }).toEqual({ Memo: undefined, Comment: undefined, ...expected });
});

test('what was never sent has neither confirmations nor a fee', () => {
  // The transfer keeps its 30 confirmations, so it is the purpose that hides them.
  const lines = show([transfer({ feeAtomic: 0n, purpose: 'failed' })]);
  expect([lines.Status, lines.Confirmations, lines['Network fee']]).toEqual([
    'Not sent',
    undefined,
    undefined,
  ]);
});

// None, some, and exactly the threshold, which already counts as confirmed.
test.each([
  [0, 'Pending'],
  [3, '3/10 confirmations'],
  [10, 'Confirmed'],
])('with %i confirmations', (confirmations, status) => {
  expect(show([transfer({ confirmations })]).Status).toBe(status);
});
