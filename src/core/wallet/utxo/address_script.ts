/** The two rows of an account's addresses: those that others pay to, and those that change returns to. */
export type KeyChain = 'receive' | 'change';

export const keyChains: readonly KeyChain[] = ['receive', 'change'];

/** One address of the wallet. */
export interface AddressScript {
  readonly chain: KeyChain;
  readonly index: number;
  readonly address: string;
  /** What locks a coin to the address, in hexadecimal. */
  readonly script: string;
  /** Electrum's name for it. */
  readonly scriptHash: string;
}
