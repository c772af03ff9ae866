/*
 * Sets the terms on which the practice ledger of Zano takes a transaction and hands them to the
 * general ledger that `Ledger` extends. A transaction is refused when an earlier one holds its
 * alias, or when it names a payer and gives more of some asset than its inputs bring. The aliases
 * are kept nowhere apart: they are gathered from the transactions at each read.
 */
import { zanoAssetId } from '#/core/assets/zano_asset_id';
import type { LedgerRules } from '../practice_ledger/ledger_rules';
import { PracticeLedger } from '../practice_ledger/practice_ledger';
import type { Amount, Output, Transaction, TransactionDetails } from './transaction';

/** After so many blocks, its own one counted, a coin can be spent. */
export const unlockConfirmations = 10;

const rules: LedgerRules<Output, TransactionDetails> = {
  blockTime: 60_000,
  firstBlock: () => ({ height: 0, time: Date.UTC(2020, 0, 1) }),
  usualDetails: {
    fee: 0n,
    payer: null,
    comment: '',
    paymentId: '',
    showsPayer: false,
    showsReceivers: false,
    alias: null,
  },
  refusalOf({ alias, fee, inputs, outputs, payer }, earlier) {
    if (alias && [...earlier].some((transaction) => transaction.alias === alias)) {
      return 'the alias is taken';
    }
    // Without a payer nothing is weighed, which lets a stranger's payment bring coins out of
    // nothing. The fee counts as one more output, in ZANO.
    return payer && !covers(inputs, [...outputs, { assetId: zanoAssetId, amount: fee }])
      ? 'the transaction gives more than it takes'
      : null;
  },
};

/** The chain of the practice wallets of Zano. */
export class Ledger extends PracticeLedger<Output, TransactionDetails> {
  constructor(path: string, blockTime?: () => number | undefined) {
    super(path, rules, blockTime);
  }

  /** Each alias with the transaction that registered it, as of the latest call of `height`. */
  get aliases(): ReadonlyMap<string, Transaction> {
    return new Map(
      [...this.transactions.values()].flatMap((transaction) =>
        transaction.alias ? [[transaction.alias, transaction]] : [],
      ),
    );
  }
}

function covers(taken: readonly Amount[], given: readonly Amount[]): boolean {
  const left = new Map<string, bigint>();
  const add = (assetId: string, amount: bigint) => left.set(assetId, (left.get(assetId) ?? 0n) + amount);
  for (const { assetId, amount } of taken) {
    add(assetId, amount);
  }
  for (const { assetId, amount } of given) {
    add(assetId, -amount);
  }
  // Each asset has to balance by itself: 5 taken against 3 and 3 given leaves -1, and a surplus of
  // another asset doesn't make up for it.
  return [...left.values()].every((amount) => amount >= 0n);
}
