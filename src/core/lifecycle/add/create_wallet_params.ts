import { Value } from '#/toolkit/value';
import type { CoinType } from '../../coins/coin_type';

export class CreateWalletParams extends Value<{
  readonly coin: CoinType;
  /** The app's PIN, which is stored with the first wallet. Null when there is one already. */
  readonly pin: string | null;
  /** The same again after a failure. */
  readonly walletId: string;
  readonly displayName: string;
  /** Milliseconds since the epoch. */
  readonly createdAt: number;
}> {
  static override readonly secretFields = ['pin'];
}
