import { expect, test } from 'vitest';
import { CloudRestoreMessages } from './cloud_restore_messages';
import { IncomingPaymentMessages } from './incoming_payment_messages';
import { PoolMessages } from './pool_messages';
import { PrivatePayMessages } from './private_pay_messages';
import { StakingMessages } from './staking_messages';
import { SwapFormMessages } from './swap_form_messages';

test.each([
  ['zero with a form of its own', CloudRestoreMessages.cloudRestoreButton(0), 'Restore data'],
  ['zero without one', CloudRestoreMessages.cloudRestoreFoundTitle(0), '0 wallets found'],
  ['one', PrivatePayMessages.privatePayEtaHours(1), 'about an hour'],
  ['many, never grouped', SwapFormMessages.xSwapQuotes(1000), '1000 quotes'],
  ['a negative number', StakingMessages.stakingAboutDays(-1), 'about -1 days'],
  [
    'two choices by one number',
    PoolMessages.migrationCardBody(1),
    '1 note still sits in the older Orchard pool. Moving them to Ironwood keeps your funds on the current pool; each step is one transaction with a small network fee.',
  ],
  [
    'a choice by the first number only',
    IncomingPaymentMessages.walletReceivedSpendableSoonBody(1, 'in about 2 min', 10, 'in about 20 min'),
    'Spendable after 1 confirmation, in about 2 min. Final after 10, in about 20 min.',
  ],
])('plural forms: %s', (_, text, expected) => {
  expect(text).toBe(expected);
});
