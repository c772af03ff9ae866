/*
 * Names what the settings rows can set off, so that the sections needn't know about navigation or
 * dialogs.
 */
import type { LegalPage } from './open_legal_page';

/** What the rows do. One that is left out isn't there. */
export interface SettingsActions {
  readonly openBackupReminder: () => void;
  readonly dismissBackupReminder: () => void;
  readonly renameWallet: () => void;

  readonly openSecurity: () => void;
  readonly openBackupManager?: () => void;
  /**
   * Required, unlike the backup manager: whether the duress row shows is decided by the state's
   * duressAvailable.
   */
  readonly openDuress: () => void;

  readonly openContacts: () => void;
  readonly openNodes: () => void;
  readonly openAliases: () => void;
  readonly openConnectedSites?: () => void;

  readonly openSeed: () => void;
  readonly openSharedNotes: () => void;
  readonly rescan: () => void;
  readonly deleteWallet: () => void;

  readonly openLegal: (page: LegalPage) => void;
}
