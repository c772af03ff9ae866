import { Value } from '#/toolkit/value';
import type { CoinName } from '../../../coins/coin_type';
import type { JsonObject } from '../../../utils/json_object';
import type { WalletDerivation } from '../../../wallet/lifecycle_wallet';
import { SeedRecordException } from '../backup_exceptions';
import { CoinBackupAdapter } from '../coins/coin_backup_adapter';
import type { SeedSecret } from './seed_secret';
import { computeWalletFingerprint } from './wallet_fingerprint';

/** The only network whose wallets are backed up. */
export const backupNetwork = 'mainnet';

export const seedRecordVersion = 1;

interface SeedRecordFields {
  readonly coin: CoinName;
  readonly scheme: string;
  readonly derivation: WalletDerivation;
  /** The first address, as the wallet shows it. */
  readonly expectedAddress: string;
  readonly restoreHeight: number | null;
  readonly displayName: string;
  readonly nameSetByUser: boolean;
  /** Milliseconds since 1970; 0 when nobody knows. */
  readonly createdAtMs: number;
  /** Its id on the device that captured it. */
  readonly sourceWalletId: string | null;
  readonly secret: SeedSecret;
  /** No device holds the wallet any more, but its phrase stays. */
  readonly archived: boolean;
  /** The wallet's name on all devices. */
  readonly fingerprint: string;
}

/** The fingerprint is computed when it is left out. */
export type NewSeedRecord = Omit<SeedRecordFields, 'archived' | 'fingerprint'> &
  Partial<Pick<SeedRecordFields, 'archived' | 'fingerprint'>>;

/** All that it takes to bring one wallet back on another device. */
export class SeedRecord extends Value<SeedRecordFields> {
  static override readonly secretFields = ['secret', 'sourceWalletId'];

  /** Throws a `SeedRecordException` for fields that don't fit together: no device could make the wallet of them. */
  constructor(fields: NewSeedRecord) {
    const fingerprint = checkedFingerprint(fields);
    if ((fields.fingerprint ?? fingerprint) !== fingerprint) {
      throw new SeedRecordException('fingerprint does not match identity');
    }
    super({ archived: false, ...fields, fingerprint });
  }

  get hasPassphrase(): boolean {
    return this.secret.passphrase !== '';
  }

  /** Checked like a new one. */
  override copyWith(changes: Partial<SeedRecordFields>): this {
    return new SeedRecord(super.copyWith(changes)) as this;
  }

  /** With the phrase in the clear. */
  toJson(): JsonObject {
    return {
      v: seedRecordVersion,
      coin: this.coin,
      network: backupNetwork,
      scheme: this.scheme,
      derivation: this.derivation,
      expectedAddress: this.expectedAddress,
      fingerprint: this.fingerprint,
      hasPassphrase: this.hasPassphrase,
      restoreHeight: this.restoreHeight ?? undefined,
      displayName: this.displayName,
      nameSetByUser: this.nameSetByUser,
      createdAtMs: this.createdAtMs,
      archived: this.archived,
      sourceWalletId: this.sourceWalletId ?? undefined,
      secret: this.secret.toJson(),
    };
  }

  override toString(): string {
    const marks = `${this.hasPassphrase ? ', passphrase' : ''}${this.archived ? ', archived' : ''}`;
    return `SeedRecord(${this.coin} ${this.scheme} ${this.fingerprint.slice(0, 12)}… "${this.displayName}"${marks})`;
  }
}

function checkedFingerprint(fields: NewSeedRecord): string {
  const { coin, derivation, displayName, expectedAddress, restoreHeight, scheme, secret } = fields;
  if (expectedAddress === '') {
    throw new SeedRecordException('expectedAddress required');
  }
  if (displayName === '') {
    throw new SeedRecordException('displayName required');
  }
  if (restoreHeight !== null && restoreHeight < 0) {
    throw new SeedRecordException('restoreHeight must be >= 0');
  }
  const adapter = CoinBackupAdapter.forCoin(coin);
  if (scheme !== adapter.writeScheme) {
    throw new SeedRecordException(`scheme "${scheme}" unknown for ${coin}`);
  }
  try {
    const identity = adapter.fingerprintIdentity(derivation, expectedAddress);
    adapter.validateSecret(secret);
    return computeWalletFingerprint({ coin, identity, network: backupNetwork, scheme });
  } catch (error) {
    throw error instanceof RangeError ? new SeedRecordException(error.message) : error;
  }
}
