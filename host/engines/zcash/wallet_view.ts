import { parseZcashAddress } from '#/core/address/codecs/parse_zcash_address';
import type { ZcashPool } from '#/platform/engines/zcash_calls';
import type { Ledger } from './ledger';
import type { Coin, Transaction } from './transaction';
import type { PracticeAccount, WalletContent } from './wallet_content';

export interface Note extends Coin {
  /** 0 while its transaction is not mined. */
  readonly height: number;
  readonly isLocked: boolean;
  readonly isFromMigration: boolean;
}

export interface OwnTransaction {
  readonly transaction: Transaction;
  readonly isMined: boolean;
  /** The account's own coins that go in and come out. */
  readonly spends: readonly Coin[];
  readonly notes: readonly Coin[];
}

/** What a wallet knows of the ledger. */
export interface WalletView {
  readonly transactions: readonly OwnTransaction[];
  /** Those that are not spent. */
  readonly notes: readonly Note[];
}

/** `scanned` is the last block that the wallet knows. What it has sent itself it knows before that block. */
export function viewWallet(
  account: PracticeAccount,
  { plans, sent }: WalletContent,
  scanned: number,
  ledger: Ledger,
): WalletView {
  const owners = ownAddresses(account);
  const isOwn = ({ owner }: Coin) => owners.has(owner);
  const all = [...new Set([...owners].flatMap((owner) => ledger.transactionsOf(owner)))];
  const mined = all.filter(({ height }) => height >= account.birthHeight && height <= scanned);
  const known = new Set(mined.flatMap(({ outputs }) => outputs.filter(isOwn).map(({ id }) => id)));
  const listed = new Set(sent.filter(({ isListed }) => isListed).map(({ id }) => id));
  // While all is scanned anew, what it has spent may still lie ahead of it.
  const waiting = all.filter(
    (transaction) =>
      listed.has(transaction.id) &&
      !mined.includes(transaction) &&
      transaction.inputs.every(({ id }) => known.has(id)),
  );
  const transactions = [...mined, ...waiting].map((transaction, index) => ({
    transaction,
    isMined: index < mined.length,
    spends: transaction.inputs.filter(({ id }) => known.has(id)),
    notes: transaction.outputs.filter(isOwn),
  }));
  const spent = new Set(transactions.flatMap(({ spends }) => spends.map(({ id }) => id)));
  const locked = new Set(
    [...plans, ...sent].flatMap(({ expiryHeight, notes }) => (expiryHeight > scanned ? notes : [])),
  );
  return {
    transactions,
    notes: transactions.flatMap(({ isMined, notes, transaction }) =>
      notes
        .filter(({ id }) => !spent.has(id))
        .map((note) => ({
          ...note,
          height: isMined ? transaction.height : 0,
          isLocked: locked.has(note.id),
          isFromMigration: transaction.isPoolMigration,
        })),
    ),
  };
}

export function ownAddresses({ unifiedAddress }: PracticeAccount): ReadonlySet<string> {
  const receivers = Object.values(parseZcashAddress(unifiedAddress)?.receivers ?? {});
  return new Set(receivers.filter((address) => address !== null));
}

/** Where change of a pool goes. */
export function ownAddressIn(pool: ZcashPool, { unifiedAddress }: PracticeAccount): string {
  const { orchard, sapling, transparent } = parseZcashAddress(unifiedAddress)?.receivers ?? {};
  const address = pool === 0 ? transparent : pool === 1 ? sapling : orchard;
  if (!address) {
    throw new RangeError(`the account has no address in pool ${pool}`);
  }
  return address;
}
