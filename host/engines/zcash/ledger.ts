import { estimateZcashRestoreHeight, zcashTipFloor } from '#/core/wallet/estimate_zcash_restore_height';
import type { LedgerRules } from '../practice_ledger/ledger_rules';
import { PracticeLedger } from '../practice_ledger/practice_ledger';
import type { Output, TransactionDetails } from './transaction';

const rules: LedgerRules<Output, TransactionDetails> = {
  blockTime: 75_000,
  // So that a wallet finds its money again when it is restored by a date.
  firstBlock: () => {
    const now = new Date();
    return { height: Math.max(estimateZcashRestoreHeight(now), zcashTipFloor), time: now.getTime() };
  },
  usualDetails: { fee: 0n, expiryHeight: null, isPoolMigration: false },
  refusalOf({ expiryHeight, fee, height, inputs, outputs }) {
    if (expiryHeight !== null && height > expiryHeight) {
      return `the transaction expired at block ${expiryHeight}`;
    }
    // Without inputs it makes practice coins out of nothing.
    return inputs.length > 0 && sumOf(inputs) !== sumOf(outputs) + fee
      ? 'the amounts of the transaction do not add up'
      : null;
  },
};

/** The chain of the practice wallets of Zcash. */
export class Ledger extends PracticeLedger<Output, TransactionDetails> {
  constructor(path: string, blockTime?: () => number | undefined) {
    super(path, rules, blockTime);
  }
}

export function sumOf(amounts: readonly { readonly amount: bigint }[]): bigint {
  return amounts.reduce((sum, { amount }) => sum + amount, 0n);
}
