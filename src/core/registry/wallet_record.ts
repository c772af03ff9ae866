import { chainCapabilities } from '#/config/chain_capabilities';
import { Value } from '#/toolkit/value';
import { CoinType } from '../coins/coin_type';

interface WalletIdentity {
  readonly id: string;
  readonly coin: CoinType;
  readonly displayName: string;
  /** Milliseconds since the epoch; 0 when it isn't known. */
  readonly createdAt: number;
}

interface WalletDetails {
  /** As last seen, so that lists can show it without opening the wallet. */
  readonly receiveAddress: string | null;
  /** Where swaps pay out to when that isn't the receive address. */
  readonly swapPayoutAddress: string | null;
  readonly backupConfirmed: boolean;
  /** What could be spent of the chain's own coin when the wallet was last open. */
  readonly balanceAtomic: bigint | null;
  /** A restore is still recovering the history. */
  readonly restorePending: boolean;
  /** Such a name is never replaced by an alias. */
  readonly nameSetByUser: boolean;
  /** Null: the app never learned it. */
  readonly hasPassphrase: boolean | null;
  /** The stored name of a chain that this version doesn't know. Its wallet is shown as a Zano wallet. */
  readonly unknownCoin: string | null;
}

export type NewWalletRecord = WalletIdentity & Partial<WalletDetails>;

/** What the app knows of a wallet without opening it. */
export class WalletRecord extends Value<WalletIdentity & WalletDetails> {
  constructor({
    id,
    coin,
    displayName,
    createdAt,
    receiveAddress = null,
    swapPayoutAddress = null,
    backupConfirmed = true,
    balanceAtomic = null,
    restorePending = false,
    nameSetByUser = false,
    hasPassphrase = null,
    unknownCoin = null,
  }: NewWalletRecord) {
    super({
      id,
      coin,
      displayName,
      createdAt,
      receiveAddress,
      swapPayoutAddress,
      backupConfirmed,
      balanceAtomic,
      restorePending,
      nameSetByUser,
      hasPassphrase,
      unknownCoin,
    });
  }

  /** Reads what `toJSON` wrote. Null when it isn't a wallet's record. */
  static fromJson(json: unknown): WalletRecord | null {
    const stored: Readonly<Record<string, unknown>> = Object(json);
    const { id, displayName, createdAt, balanceAtomic, hasPassphrase } = stored;
    if (typeof id !== 'string' || typeof displayName !== 'string' || !Number.isSafeInteger(createdAt)) {
      return null;
    }
    const coinName = textOrNull(stored.coin);
    const coin = CoinType.byName(coinName);
    return new WalletRecord({
      id,
      coin: coin ?? CoinType.zano,
      displayName,
      createdAt: Number(createdAt),
      receiveAddress: textOrNull(stored.receiveAddress),
      swapPayoutAddress: textOrNull(stored.swapPayoutAddress),
      backupConfirmed: stored.backupConfirmed !== false,
      balanceAtomic:
        typeof balanceAtomic === 'string' && /^-?\d+$/.test(balanceAtomic) ? BigInt(balanceAtomic) : null,
      restorePending: stored.restorePending === true,
      nameSetByUser: stored.nameSetByUser === true,
      hasPassphrase: typeof hasPassphrase === 'boolean' ? hasPassphrase : null,
      unknownCoin: coin ? null : coinName,
    });
  }

  toJSON() {
    return {
      id: this.id,
      coin: this.unknownCoin ?? this.coin.name,
      displayName: this.displayName,
      createdAt: this.createdAt,
      ...(this.receiveAddress !== null && { receiveAddress: this.receiveAddress }),
      ...(this.swapPayoutAddress !== null && { swapPayoutAddress: this.swapPayoutAddress }),
      backupConfirmed: this.backupConfirmed,
      ...(this.balanceAtomic !== null && { balanceAtomic: String(this.balanceAtomic) }),
      ...(this.restorePending && { restorePending: true }),
      ...(this.nameSetByUser && { nameSetByUser: true }),
      ...(this.hasPassphrase !== null && { hasPassphrase: this.hasPassphrase }),
    };
  }

  /** A Zano wallet whose restore has not ended: it opens only when the user agrees. Other chains just go on scanning. */
  get needsRecovery(): boolean {
    return this.coin === CoinType.zano && this.restorePending;
  }

  /** Where swap providers pay out to. */
  get providerPayoutAddress(): string | null {
    const { transparentPayout } = chainCapabilities[this.coin.name];
    return (transparentPayout ? this.swapPayoutAddress : this.receiveAddress) || null;
  }
}

function textOrNull(value: unknown): string | null {
  return typeof value === 'string' ? value : null;
}
