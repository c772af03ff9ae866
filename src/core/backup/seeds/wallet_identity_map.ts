import type { CoinName } from '../../coins/coin_type';
import type { WalletRecord } from '../../registry/wallet_record';

/** One wallet of this device and its name on all devices. */
export interface WalletIdentity {
  /** Its id in the wallet registry. */
  readonly localId: string;
  readonly fingerprint: string;
  readonly coin: CoinName;
  /** Those that are known without opening it. */
  readonly addresses: ReadonlySet<string>;
}

export function identityOf({ coin, id, receiveAddress }: WalletRecord, fingerprint: string): WalletIdentity {
  return {
    localId: id,
    fingerprint,
    coin: coin.name,
    addresses: new Set(receiveAddress ? [receiveAddress] : []),
  };
}

/** Translates between this device's wallets and those that a backup speaks of. */
export class WalletIdentityMap {
  readonly byLocalId: ReadonlyMap<string, WalletIdentity>;
  /** The first one of those with the same phrase. */
  readonly byFingerprint: ReadonlyMap<string, WalletIdentity>;

  constructor(identities: readonly WalletIdentity[]) {
    if (identities.some(({ fingerprint, localId }) => localId === '' || fingerprint === '')) {
      throw new RangeError('localId and fingerprint are required');
    }
    this.byLocalId = new Map(identities.map((identity) => [identity.localId, identity]));
    if (this.byLocalId.size < identities.length) {
      throw new RangeError('duplicate local wallet ids');
    }
    this.byFingerprint = new Map(identities.toReversed().map((identity) => [identity.fingerprint, identity]));
  }
}
