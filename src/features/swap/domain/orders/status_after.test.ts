import { expect, test } from 'vitest';
import type { SwapOrderStatus } from '#/core/swaps/swap_order_status';
import type { PaymentStanding } from '#/core/wallet/payments/payment_under_way';
import { statusAfter } from './status_after';

test.each<[id: string, SwapOrderStatus, PaymentStanding['kind'], txId: string, SwapOrderStatus]>([
  ['deposit:1', 'waiting', 'sent', '0x1', 'confirming'],
  ['deposit:1', 'waiting', 'leaving', '0x1', 'waiting'],
  ['deposit:1', 'waiting', 'unsent', '', 'waiting'],
  ['deposit:1', 'confirming', 'leaving', '0x1', 'confirming'],
  ['deposit:1', 'confirming', 'unsent', '', 'waiting'],
  // Another device has paid, or hasn't.
  ['deposit:1', 'waiting', 'sent', '', 'waiting'],
  // The bridge has seen these coins, though the wallet was told that they were refused.
  ['route|1', 'waiting', 'unsent', '', 'confirming'],
])(
  '“confirming” for %s, which was %s, with a deposit that is %s (%s): %s',
  (id, before, kind, txId, after) => {
    expect(statusAfter(before, { id, status: 'confirming' }, { kind, txId })).toBe(after);
  },
);
