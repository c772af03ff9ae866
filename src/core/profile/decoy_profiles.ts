import { token } from '#/toolkit/locator';

/** What deleting the last wallet needs of the duress mode. */
export interface DecoyProfiles {
  deleteAll(): Promise<void>;
  /** How many decoy wallets go with the next wallet that is deleted: 0 unless it is the real profile's last one. */
  decoysLostWithLastWallet(): Promise<number>;
}

/** In the secure storage: decoys of which the making or erasing was begun. */
export const unfinishedDecoysKey = 'unfinished_decoys_v1';

export const decoyProfilesToken = token<DecoyProfiles>('DecoyProfiles');
