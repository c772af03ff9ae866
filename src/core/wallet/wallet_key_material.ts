import { Value } from '#/toolkit/value';
import { Validators } from '../address/validators';

/** A CryptoNote view key, or a Zcash unified full viewing key. */
export type ViewKeyKind = 'secretViewKey' | 'unifiedFullViewingKey';

interface Keys {
  readonly secretViewKey: string;
  readonly publicViewKey: string;
  readonly secretSpendKey: string;
  readonly publicSpendKey: string;
}

interface Phrase {
  readonly seed: string;
  readonly passphrase: string;
}

interface KeyDescription {
  /** What people are told of how the keys were derived, such as "BIP84 · Native SegWit (bc1q…)". */
  readonly derivation: string | null;
  readonly isWatchOnly: boolean;
  readonly viewKeyKind: ViewKeyKind;
  readonly restoreHeight: number | null;
}

type Fields = Phrase & Keys & KeyDescription;

/** What a wallet reveals to the seed view and to backups. Texts that it doesn't have are empty. */
export class WalletKeyMaterial extends Value<Fields> {
  static override readonly secretFields = [
    'seed',
    'passphrase',
    'secretViewKey',
    'publicViewKey',
    'secretSpendKey',
    'publicSpendKey',
  ];

  constructor(fields: Partial<Fields> = {}) {
    super({
      seed: (fields.seed ?? '').trim(),
      passphrase: fields.passphrase ?? '',
      secretViewKey: normaliseKey(fields.secretViewKey),
      publicViewKey: normaliseKey(fields.publicViewKey),
      secretSpendKey: normaliseKey(fields.secretSpendKey),
      publicSpendKey: normaliseKey(fields.publicSpendKey),
      derivation: fields.derivation ?? null,
      isWatchOnly: fields.isWatchOnly ?? false,
      viewKeyKind: fields.viewKeyKind ?? 'secretViewKey',
      restoreHeight: fields.restoreHeight ?? null,
    });
  }

  get seedWords(): readonly string[] {
    return Validators.seedWords(this.seed);
  }

  get hasAny(): boolean {
    const { seed, passphrase, secretViewKey, publicViewKey, secretSpendKey, publicSpendKey } = this;
    return [seed, passphrase, secretViewKey, publicViewKey, secretSpendKey, publicSpendKey].some(Boolean);
  }

  withRestoreHeight(restoreHeight: number): WalletKeyMaterial {
    return this.copyWith({ restoreHeight });
  }

  override toString(): string {
    const { isWatchOnly, derivation, viewKeyKind, restoreHeight } = this;
    return `WalletKeyMaterial(${isWatchOnly}, ${derivation}, ${viewKeyKind}, ${restoreHeight})`;
  }
}

/** Engines write a key that a wallet doesn't have as zeros. */
function normaliseKey(key = ''): string {
  const trimmed = key.trim();
  return /^0*$/.test(trimmed) ? '' : trimmed;
}
