import { derivationChoice } from '../accounts/derivation_choice';
import type { WalletDerivation } from '../lifecycle_wallet';

const members = ['bip84', 'bip49', 'bip44'] as const;

/** Which addresses a wallet has: native SegWit, SegWit nested in a script, or those of the first years. */
export type BitcoinScriptType = (typeof members)[number];

export const BitcoinScriptType = {
  members,

  /** Any other name, and none, stands for "bip84". */
  parse: (name: string | null): BitcoinScriptType => members.find((member) => member === name) ?? 'bip84',

  /** Null: the restore leaves it open. Throws a `RangeError` for an unknown name. */
  fromDerivation: (derivation?: WalletDerivation | null): BitcoinScriptType | null =>
    derivationChoice(derivation, 'scriptType', members, 'bitcoin'),

  /** As backups carry it. */
  derivation: (scriptType: BitcoinScriptType): WalletDerivation => ({ scriptType }),
};
