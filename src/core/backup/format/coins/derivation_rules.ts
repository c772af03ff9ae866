/*
 * Checks the derivation parameters of a wallet, with one rule per chain or path scheme, and names
 * the chain or scheme in the error. Some functions are rules themselves, while the others take the
 * name for the messages and return the rule. A rule with parameters compares their number first
 * and then looks at the expected ones; the two checks together leave no room for an unexpected
 * parameter.
 */
import { BitcoinScriptType } from '../../../wallet/bitcoin/bitcoin_script_type';
import { BitcoinCashPath } from '../../../wallet/bitcoin_cash/bitcoin_cash_path';
import type { WalletDerivation } from '../../../wallet/lifecycle_wallet';
import { SolanaPath } from '../../../wallet/solana/keys/solana_path';

/** Throws a `RangeError` unless the derivation has exactly the parameters that the chain's records carry. */
export type DerivationRule = (derivation: WalletDerivation) => void;

export function noDerivation(chain: string): DerivationRule {
  return (derivation) => {
    if (Object.keys(derivation).length > 0) {
      throw new RangeError(`${chain} records carry no derivation parameters`);
    }
  };
}

export function bitcoinDerivation(derivation: WalletDerivation): void {
  requireExactly(derivation, ['scriptType'], 'bitcoin');
  if (!BitcoinScriptType.fromDerivation(derivation)) {
    throw new RangeError('bitcoin derivation.scriptType missing');
  }
}

export function bitcoinCashDerivation(derivation: WalletDerivation): void {
  requireExactly(derivation, ['path'], 'bitcoin cash');
  if (!BitcoinCashPath.fromDerivation(derivation)) {
    throw new RangeError('bitcoin cash derivation.path missing');
  }
}

export function zcashDerivation(derivation: WalletDerivation): void {
  requireExactly(derivation, ['accountIndex', 'useQsk'], 'zcash');
  const { accountIndex, useQsk } = derivation;
  // Zero is a valid index. `Number.isInteger` refuses the text "0" as well as a missing value, but
  // does not narrow the type, hence the `Number` call.
  if (!Number.isInteger(accountIndex) || Number(accountIndex) < 0) {
    throw new RangeError('zcash derivation.accountIndex missing');
  }
  if (typeof useQsk !== 'boolean') {
    throw new RangeError('zcash derivation.useQsk missing');
  }
}

export function pathDerivation(scheme: string): DerivationRule {
  return (derivation) => {
    requireExactly(derivation, ['path'], scheme);
    // The whole text has to match: "m/44'/0'/0" passes, while "m", "m/" and "44'/0'" don't.
    if (typeof derivation.path !== 'string' || !/^m(\/\d+'?)+$/.test(derivation.path)) {
      throw new RangeError(`${scheme} derivation.path malformed`);
    }
  };
}

export function solanaDerivation(scheme: string): DerivationRule {
  const checkPath = pathDerivation(scheme);
  return (derivation) => {
    checkPath(derivation);
    SolanaPath.fromDerivation(derivation);
  };
}

function requireExactly(derivation: WalletDerivation, names: readonly string[], chain: string): void {
  // Compares the number alone. For the names ['path'], two parameters fail here, but a single one
  // with another name passes and is refused by the caller's check of `path`.
  if (Object.keys(derivation).length !== names.length) {
    throw new RangeError(`${chain} derivation must be exactly {${names.join(', ')}}`);
  }
}
