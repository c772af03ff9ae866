import type { AddressScript } from './address_script';

/** An unspent output that the wallet has the key of. */
export interface UtxoCoin {
  readonly txid: string;
  readonly index: number;
  /** In satoshis. */
  readonly value: bigint;
  /** 0 or below while it is unconfirmed. */
  readonly height: number;
  readonly script: AddressScript;
  readonly hasTokens: boolean;
  /** A miner's reward, which the network lets nobody spend yet. */
  readonly isImmature: boolean;
}
