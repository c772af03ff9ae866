import type { CoinType } from '#/core/coins/coin_type';
import type { App } from '../driver/app';

/** The chain of a wallet that is paid and pays, whatever the app says of it. Amounts are in atomic units. */
export interface WalletChain {
  readonly coin: CoinType;
  /** Somebody whom only the test's wallet pays. */
  readonly payee: string;
  /** When nobody says whether a payment has arrived, the wallet looks for it, and its owner waits meanwhile. */
  readonly looksForLost?: boolean;
  /** A stranger pays. The money can be spent as soon as the wallet knows of it. */
  fund(address: string, amount: bigint): unknown;
  /** So many blocks that all money can be spent again. */
  mine(): unknown;
  /** What the payee has. */
  received(): bigint | Promise<bigint>;
  /** What the wallet with this address has, which has paid nobody else. */
  held(address: string): bigint | Promise<bigint>;
  /** From now on a payment leaves, and its sender hears nothing of it. */
  loseAnswers(): unknown;
  /** Answers come again. The app is closed meanwhile. */
  findAnswers(): unknown;
}

/** A local chain that ends with the running test. */
export interface StartedChain {
  /** They lead an app to it. */
  readonly settings?: Readonly<Record<string, string>>;
  /** As the wallet of this app has it. */
  of(app: App): WalletChain;
}
