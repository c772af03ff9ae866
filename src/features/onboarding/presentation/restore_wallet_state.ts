import type { CoinType } from '#/core/coins/coin_type';
import { Value } from '#/toolkit/value';

export type RestoreErrorKind = 'other' | 'pinMismatch' | 'serverDidNotAnswer';

export class RestoreWalletState extends Value<{
  /** "locked": the wallet was restored, but opens only with the PIN. */
  readonly status: 'editing' | 'restoring' | 'restored' | 'locked' | 'failure';
  readonly coin: CoinType;
  /** The app has its PIN, so that none is chosen here. */
  readonly skipPin: boolean;
  readonly errorMessage: string | null;
  readonly errorKind: RestoreErrorKind | null;
  /** Makes each refusal a state of its own, also when its message is that of the one before. */
  readonly rejections: number;
}> {
  static override readonly oneShotFields = { errorMessage: null, errorKind: null };

  static initial(coin: CoinType): RestoreWalletState {
    return new RestoreWalletState({
      status: 'editing',
      coin,
      skipPin: false,
      errorMessage: null,
      errorKind: null,
      rejections: 0,
    });
  }

  rejected(status: 'editing' | 'failure', errorMessage: string, errorKind: RestoreErrorKind): this {
    return this.copyWith({ status, errorMessage, errorKind, rejections: this.rejections + 1 });
  }
}
