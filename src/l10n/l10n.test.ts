import { expect, test } from 'vitest';
import { l10n } from './l10n';

test.each([
  ['zero with a form of its own', l10n.cloudRestoreButton(0), 'Restore data'],
  ['zero without one', l10n.cloudRestoreFoundTitle(0), '0 wallets found'],
  ['one', l10n.privatePayEtaHours(1), 'about an hour'],
  ['many, never grouped', l10n.xSwapQuotes(1000), '1000 quotes'],
  ['a negative number', l10n.stakingAboutDays(-1), 'about -1 days'],
  [
    'two choices by one number',
    l10n.migrationCardBody(1),
    '1 note still sits in the older Orchard pool. Moving them to Ironwood keeps your funds on the current pool; each step is one transaction with a small network fee.',
  ],
  [
    'a choice by the first number only',
    l10n.walletReceivedSpendableSoonBody(1, 'in about 2 min', 10, 'in about 20 min'),
    'Spendable after 1 confirmation, in about 2 min. Final after 10, in about 20 min.',
  ],
])('plural forms: %s', (_, text, expected) => {
  expect(text).toBe(expected);
});
