import type { CoinName } from '../../../coins/coin_type';
import type { JsonObject } from '../../../utils/json_object';
import { BackupCrypto } from '../backup_crypto';
import { canonicalJsonBytes } from '../json/canonical_json';

interface WalletIdentityFields {
  readonly coin: CoinName;
  /** See `CoinBackupAdapter.fingerprintIdentity`. */
  readonly identity: JsonObject;
  readonly network: string;
  readonly scheme: string;
}

/** The name of a wallet that is the same on every device, and tells nothing of its phrase. */
export function computeWalletFingerprint({ coin, identity, network, scheme }: WalletIdentityFields): string {
  return `fp1:${BackupCrypto.sha256Hex(canonicalJsonBytes({ coin, identity, network, scheme }))}`;
}

export function isV1Fingerprint(text: string): boolean {
  return /^fp1:[0-9a-f]{64}$/.test(text);
}
