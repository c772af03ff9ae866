import type { SharedNotesSyncService } from './shared_notes_sync_service';

/** Nobody shares notes in this version. */
export const sharedNotesOff: SharedNotesSyncService = {
  isEnabledForSession: () => false,
  coHolderNotesFor: async () => [],
  recordLocalEdit: () => {},
};
