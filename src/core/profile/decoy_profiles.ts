import { token } from '#/toolkit/locator';

/** What deleting the last wallet needs of the duress mode. */
export interface DecoyProfiles {
  deleteAll(): Promise<void>;
}

export const decoyProfilesToken = token<DecoyProfiles>('DecoyProfiles');
