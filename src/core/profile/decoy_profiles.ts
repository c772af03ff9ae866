import { token } from '#/toolkit/locator';
import type { CoinType } from '../coins/coin_type';

interface NamedWallet {
  readonly coin: CoinType;
  readonly displayName: string;
}

/** What changes of the real wallets need of the duress mode. */
export interface DecoyProfiles {
  /**
   * Gives the decoys of a renamed wallet its new name. The lock screen shows it before any PIN, and whoever enters a
   * duress PIN then must find it.
   */
  renameDecoysOf(wallet: NamedWallet, displayName: string): Promise<void>;
  deleteAll(): Promise<void>;
  /** How many decoy wallets go with the next wallet that is deleted: 0 unless it is the real profile's last one. */
  decoysLostWithLastWallet(): Promise<number>;
}

/** In the secure storage: decoys of which the making or erasing was begun. */
export const unfinishedDecoysKey = 'unfinished_decoys_v1';

export const decoyProfilesToken = token<DecoyProfiles>('DecoyProfiles');
