import { hasDoubleHash } from '../../crypto/double_hash';

/** Blocks that tell the servers of a chain from those of its forks, which speak alike. */
export interface ChainMark {
  /** Each with its hash as it is written. */
  readonly blocks: readonly { readonly height: number; readonly hash: string }[];
  /** Servers of the chain have all of them. Else they have none. */
  readonly areOwn: boolean;
}

const firstOfBitcoinCash = {
  height: 478_559,
  hash: '000000000000000000651ef99cb9fcbe0dadde1d424bd9f15ff20136191a5eec',
};

/** Its later forks lack it. */
const laterOfBitcoinCash = {
  height: 950_000,
  hash: '00000000000000000046655be4cd21fd8ee3c59cf9218f3b349c5ea78538fabf',
};

export const bitcoinCashMark: ChainMark = { blocks: [firstOfBitcoinCash, laterOfBitcoinCash], areOwn: true };
export const bitcoinMark: ChainMark = { blocks: [firstOfBitcoinCash], areOwn: false };

/** `headers` are those that a server has at the heights of the mark, in hexadecimal. */
export function bearsMark({ areOwn, blocks }: ChainMark, headers: readonly unknown[]): boolean {
  return blocks.every(({ hash }, index) => hasDoubleHash(headers[index], hash) === areOwn);
}
