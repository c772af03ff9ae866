import type { CoinName } from '../../../coins/coin_type';
import type { JsonObject } from '../../../utils/json_object';
import type { WalletDerivation } from '../../../wallet/lifecycle_wallet';
import type { SeedSecret } from '../seeds/seed_secret';
import {
  bitcoinCashDerivation,
  bitcoinDerivation,
  type DerivationRule,
  noDerivation,
  pathDerivation,
  solanaDerivation,
  zcashDerivation,
} from './derivation_rules';

interface CoinRules {
  readonly wordCounts: readonly number[];
  readonly derivation: DerivationRule;
  /** How the wallet's identity names the address. */
  readonly addressField: 'address' | 'address0' | 'ua0';
  readonly normaliseAddress?: (address: string) => string;
  readonly verifyRestoreHeight?: number;
}

/** What a chain's phrases need to travel with a backup. */
export class CoinBackupAdapter {
  /** From which height to scan when a phrase is only tried out. Null: the chain takes none. */
  readonly verifyRestoreHeight: number | null;
  /** One text for all ways of writing an address. Fingerprints are made of it, so it never changes. */
  readonly normaliseAddress: (address: string) => string;
  readonly #rules: CoinRules;

  constructor(
    /** How the chain's records carry their secret. This version reads no other. */
    readonly writeScheme: string,
    rules: CoinRules,
  ) {
    this.#rules = rules;
    this.verifyRestoreHeight = rules.verifyRestoreHeight ?? null;
    this.normaliseAddress = rules.normaliseAddress ?? ((address) => address);
  }

  static forCoin(coin: CoinName): CoinBackupAdapter {
    return adapters[coin];
  }

  /** Throws a `RangeError` for a phrase that the chain can't have. Its words are not looked at. */
  validateSecret({ wordCount }: SeedSecret): void {
    const { wordCounts } = this.#rules;
    if (!wordCounts.includes(wordCount)) {
      throw new RangeError(
        `${this.writeScheme} seed must have ${wordCounts.join('/')} words, got ${wordCount}`,
      );
    }
  }

  /** Throws a `RangeError` unless a restore can take it. */
  validateDerivation(derivation: WalletDerivation): void {
    this.#rules.derivation(derivation);
  }

  /** What makes it this wallet and no other. Nothing of it is secret. */
  fingerprintIdentity(derivation: WalletDerivation, address: string): JsonObject {
    this.validateDerivation(derivation);
    return { ...derivation, [this.#rules.addressField]: this.normaliseAddress(address) };
  }
}

const bip39WordCounts = [12, 15, 18, 21, 24];

const adapters: Readonly<Record<CoinName, CoinBackupAdapter>> = {
  zano: new CoinBackupAdapter('zano-seed-v1', {
    wordCounts: [24, 25, 26],
    derivation: noDerivation('zano'),
    addressField: 'address',
  }),
  monero: new CoinBackupAdapter('monero-seed-v1', {
    wordCounts: [12, 13, 24, 25],
    derivation: noDerivation('monero'),
    addressField: 'address',
    // Above all blocks: the wallet has its address at once.
    verifyRestoreHeight: 2 ** 40,
  }),
  bitcoin: new CoinBackupAdapter('bip39-btc-v1', {
    wordCounts: bip39WordCounts,
    derivation: bitcoinDerivation,
    addressField: 'address0',
  }),
  ethereum: new CoinBackupAdapter('bip39-evm-v1', {
    wordCounts: bip39WordCounts,
    derivation: pathDerivation('bip39-evm-v1'),
    addressField: 'address',
    normaliseAddress: (address) => address.toLowerCase(),
  }),
  zcash: new CoinBackupAdapter('bip39-zec-v1', {
    wordCounts: bip39WordCounts,
    derivation: zcashDerivation,
    addressField: 'ua0',
  }),
  tron: new CoinBackupAdapter('bip39-tron-v1', {
    wordCounts: bip39WordCounts,
    derivation: pathDerivation('bip39-tron-v1'),
    addressField: 'address',
  }),
  bitcoinCash: new CoinBackupAdapter('bip39-bch-v1', {
    wordCounts: bip39WordCounts,
    derivation: bitcoinCashDerivation,
    addressField: 'address0',
    normaliseAddress(address) {
      const lower = address.trim().toLowerCase();
      return lower.startsWith('bitcoincash:') ? lower : `bitcoincash:${lower}`;
    },
  }),
  solana: new CoinBackupAdapter('bip39-sol-v1', {
    wordCounts: bip39WordCounts,
    derivation: solanaDerivation('bip39-sol-v1'),
    addressField: 'address',
  }),
};
