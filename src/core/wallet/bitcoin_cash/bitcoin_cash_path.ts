import { FormatException } from '#/toolkit/format_exception';
import { derivationChoice } from '../accounts/derivation_choice';
import type { WalletDerivation } from '../lifecycle_wallet';

const members = ['standard', 'preSplit'] as const;

/** Where a wallet's keys lie: on the chain's own path, or on Bitcoin's, for coins from before the split of 2017. */
export type BitcoinCashPath = (typeof members)[number];

export const BitcoinCashPath = {
  members,

  parse(name: string | null): BitcoinCashPath {
    const path = members.find((member) => member === name);
    if (!path) {
      throw new FormatException(`unknown Bitcoin Cash path "${name}"`);
    }
    return path;
  },

  /** Null: the restore leaves it open. Throws a `RangeError` for an unknown name. */
  fromDerivation: (derivation?: WalletDerivation | null): BitcoinCashPath | null =>
    derivationChoice(derivation, 'path', members, 'bitcoin cash'),

  /** As backups carry it. */
  derivation: (path: BitcoinCashPath): WalletDerivation => ({ path }),
};
