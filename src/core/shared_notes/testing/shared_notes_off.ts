import type { SharedNotesSyncService } from '../shared_notes_sync_service';

/** For tests of screens whose wallet shares no notes. */
export const sharedNotesOff: Pick<
  SharedNotesSyncService,
  'coHolderNotesFor' | 'isEnabledForSession' | 'recordLocalEdit' | 'timeOfEdit'
> = {
  isEnabledForSession: () => false,
  coHolderNotesFor: async () => [],
  recordLocalEdit: async () => {},
  timeOfEdit: () => 1,
};
