import type { CoinType } from '../../coins/coin_type';

/** "BitcoinCash", so that an error reads "BitcoinCashServerException: no tip height". */
function prefixOf({ displayName }: CoinType): string {
  return displayName.replaceAll(' ', '');
}

/** The server's answer makes no sense. */
export class UtxoServerException extends Error {
  override readonly name: string;

  constructor(coin: CoinType, message: string) {
    super(message);
    this.name = `${prefixOf(coin)}ServerException`;
  }
}

/** The server is one of another chain, for good. */
export class WrongChainException extends Error {
  override readonly name: string;

  constructor(coin: CoinType, address: string) {
    super(`${address} is not a ${coin.displayName} server`);
    this.name = `${prefixOf(coin)}WrongChainException`;
  }
}

/** The network doesn't take the transaction. */
export class BroadcastRefusedException extends Error {
  override readonly name: string;

  constructor(coin: CoinType, reason: string) {
    super(reason);
    this.name = `${prefixOf(coin)}BroadcastRejected`;
  }
}
