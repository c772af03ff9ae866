import { parseJson } from '#/core/utils/parse_json';
import { writeJson } from '#/core/utils/write_json';

/** One transaction of a payment: all that it takes to send it again, also after a restart. */
export interface SignedTransaction {
  readonly hash: string;
  readonly hex: string;
  /** The key images of the coins that it spends. */
  readonly coins: readonly string[];
  /** What leaves the wallet, with the fee. */
  readonly cost: bigint;
}

/** Leaves out whatever else the transactions have. */
export function writeTransactions(transactions: readonly SignedTransaction[]): string {
  return writeJson(transactions.map(({ hash, hex, coins, cost }) => ({ hash, hex, coins, cost })));
}

export function readTransactions(text: string): readonly SignedTransaction[] {
  const transactions = parseJson(text) as readonly SignedTransaction[];
  return transactions.map((each) => ({ ...each, cost: BigInt(each.cost) }));
}
