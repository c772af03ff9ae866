/** How a coin is written in stored records, keys and JSON. */
export type CoinName =
  'zano' | 'monero' | 'bitcoin' | 'ethereum' | 'zcash' | 'tron' | 'bitcoinCash' | 'solana';

/**
 * The chains that the app keeps wallets of. There is one instance of each, so `===` compares them. What a module
 * knows about each coin lies in a table of its own, which the compiler keeps complete:
 *
 *     const secondsPerBlock: Record<CoinName, number> = { zano: 60, monero: 120, … };
 *     secondsPerBlock[coin.name];
 */
export class CoinType {
  static readonly zano = new CoinType(0, 'zano', 'ZANO', 'Zano', 12);
  static readonly monero = new CoinType(1, 'monero', 'XMR', 'Monero', 12);
  static readonly bitcoin = new CoinType(2, 'bitcoin', 'BTC', 'Bitcoin', 8);
  static readonly ethereum = new CoinType(3, 'ethereum', 'ETH', 'Ethereum', 18);
  static readonly zcash = new CoinType(4, 'zcash', 'ZEC', 'Zcash', 8);
  static readonly tron = new CoinType(5, 'tron', 'TRX', 'TRON', 6);
  static readonly bitcoinCash = new CoinType(6, 'bitcoinCash', 'BCH', 'Bitcoin Cash', 8);
  static readonly solana = new CoinType(7, 'solana', 'SOL', 'Solana', 9);

  /** In the order of `index`. */
  static readonly values: readonly CoinType[] = [
    CoinType.zano,
    CoinType.monero,
    CoinType.bitcoin,
    CoinType.ethereum,
    CoinType.zcash,
    CoinType.tron,
    CoinType.bitcoinCash,
    CoinType.solana,
  ];

  static byName(name: string | null): CoinType | null {
    return CoinType.values.find((coin) => coin.name === name) ?? null;
  }

  private constructor(
    /** Stored and sent in places: it never changes. */
    readonly index: number,
    readonly name: CoinName,
    readonly ticker: string,
    readonly displayName: string,
    /** Decimal places of the chain's native coin. */
    readonly decimals: number,
  ) {}

  toString(): string {
    return `CoinType.${this.name}`;
  }

  toJSON(): CoinName {
    return this.name;
  }
}
