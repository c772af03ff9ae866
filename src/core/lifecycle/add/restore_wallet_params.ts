import { Value } from '#/toolkit/value';
import type { CoinType } from '../../coins/coin_type';

/** What it shares with `CreateWalletParams` means the same. */
export class RestoreWalletParams extends Value<{
  readonly coin: CoinType;
  readonly seedPhrase: string;
  readonly pin: string | null;
  /** Of the phrase; empty for none. */
  readonly passphrase: string;
  readonly walletId: string;
  readonly displayName: string;
  readonly createdAt: number;
  /** Where the scan begins, for chains that ask for it. */
  readonly restoreHeight: number | null;
}> {
  static override readonly secretFields = ['seedPhrase', 'pin', 'passphrase'];
}
