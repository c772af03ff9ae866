import type { ReactNode } from 'react';
import { token } from '#/toolkit/locator';

/** What creating a wallet needs of the cloud backup. Made anew for each offer. */
export interface CloudBackupOffer {
  /** Whether to offer it for the wallet that was just created. Takes its time and never fails. */
  check(): Promise<boolean>;
  /** The step that makes the offer; it calls `onDone` when the user is through with it. */
  build(onDone: () => void): ReactNode;
  close(): void;
}

/** Registered where there is a cloud to back up to. */
export const cloudBackupOfferToken = token<CloudBackupOffer>('CloudBackupOffer');
