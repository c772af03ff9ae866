import { FormatException } from '#/toolkit/format_exception';
import { derivationChoice } from '../../accounts/derivation_choice';
import type { WalletDerivation } from '../../lifecycle_wallet';

const derivationPaths = {
  standard: "m/44'/501'/0'/0'",
  trust: "m/44'/501'/0'",
} as const;

/** Where a wallet's key lies: two paths are in use, each among several wallets. */
export type SolanaPath = keyof typeof derivationPaths;

const members: readonly [SolanaPath, SolanaPath] = ['standard', 'trust'];

const usedBy: Readonly<Record<SolanaPath, string>> = {
  standard: 'Phantom, Solflare',
  trust: 'Trust Wallet, Ledger',
};

export const SolanaPath = {
  members,

  parse(name: string | null): SolanaPath {
    const path = members.find((member) => member === name);
    if (!path) {
      throw new FormatException(`unknown Solana path "${name}"`);
    }
    return path;
  },

  /** Null: the restore leaves it open. Throws a `RangeError` for any other path. */
  fromDerivation(derivation?: WalletDerivation | null): SolanaPath | null {
    const chosen = derivationChoice(derivation, 'path', Object.values(derivationPaths), 'solana');
    return members.find((member) => derivationPaths[member] === chosen) ?? null;
  },

  /** As backups carry it. */
  derivation: (path: SolanaPath): WalletDerivation => ({ path: derivationPaths[path] }),

  derivationPath: (path: SolanaPath): string => derivationPaths[path],

  /** What people are told of the path. */
  label: (path: SolanaPath): string => `${derivationPaths[path]} (${usedBy[path]})`,
};
