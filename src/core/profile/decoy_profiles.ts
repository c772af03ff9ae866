import { token } from '#/toolkit/locator';

/** What deleting the last wallet needs of the duress mode. */
export interface DecoyProfiles {
  deleteAll(): Promise<void>;
  /** How many decoy wallets go with the next wallet that is deleted: 0 unless it is the real profile's last one. */
  decoysLostWithLastWallet(): Promise<number>;
}

export const decoyProfilesToken = token<DecoyProfiles>('DecoyProfiles');
