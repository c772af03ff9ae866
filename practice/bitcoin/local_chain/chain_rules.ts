import type { Output } from '@bitauth/libauth';

export interface ChainTransaction {
  readonly id: string;
  /** In hexadecimal, as it came. */
  readonly raw: string;
  /** The bytes that a fee is due for. */
  readonly size: number;
  /** The outpoint that each input spends: a transaction's id, a colon and the index of the output. */
  readonly inputs: readonly string[];
  readonly outputs: readonly Output[];
}

/** Where the chains of Bitcoin and Bitcoin Cash differ. */
export interface ChainRules {
  /** Genuine headers by height. Wallets tell the two chains apart by them. */
  readonly genuineHeaders: Readonly<Record<number, string>>;
  /** The highest version of the Electrum protocol that servers of this chain speak. */
  readonly protocol: string;
  /** Whether a transaction that waits gives way to one that pays more for the same coins. */
  readonly allowsReplacement: boolean;
  /** What nodes say of a transaction that lies in a block already. */
  readonly alreadyMined: string;
  /** The script that an address stands for; null for anything else. */
  scriptOf(address: string): Uint8Array | null;
  /** Throws on anything but a transaction. */
  read(raw: string): ChainTransaction;
  /** Spends a coin that nobody has seen before. In hexadecimal. */
  writeStrangersPayment(outputs: readonly Output[]): string;
  /** Why nodes refuse to pass it on, given the coins that it spends; null when they take it. */
  refusalOf(transaction: ChainTransaction, coins: readonly Output[]): string | null;
}
