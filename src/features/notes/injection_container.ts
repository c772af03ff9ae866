/*
 * Tells the locator how to build the notes feature: a local data source, a repository over it and
 * the use cases over the repository. Each factory looks up what it needs when it runs, not here,
 * so the database, session, shared notes and device tokens must be registered by the time the
 * first of these objects is asked for.
 */
import { appDatabaseToken } from '#/core/database/app_database';
import { walletSessionManagerToken } from '#/core/session/wallet_session_manager';
import { sharedNotesSyncServiceToken } from '#/core/shared_notes/shared_notes_sync_service';
import { deviceToken } from '#/platform/device';
import { sl } from '#/toolkit/locator';
import { NoteRepositoryImpl } from './data/note_repository_impl';
import { NotesLocalDataSource, notesLocalDataSourceToken } from './data/notes_local_data_source';
import { DeleteNote, deleteNoteToken } from './domain/delete_note';
import { GetNote, getNoteToken } from './domain/get_note';
import { noteRepositoryToken } from './domain/note_repository';
import { SaveNote, saveNoteToken } from './domain/save_note';

export function initNotesDependencies(): void {
  sl.registerLazySingleton(
    notesLocalDataSourceToken,
    () => new NotesLocalDataSource(sl.get(appDatabaseToken)),
  );
  sl.registerLazySingleton(
    noteRepositoryToken,
    () =>
      new NoteRepositoryImpl({
        notes: sl.get(notesLocalDataSourceToken),
        session: sl.get(walletSessionManagerToken),
        sharedNotes: sl.get(sharedNotesSyncServiceToken),
        clock: sl.get(deviceToken).clock,
      }),
  );
  // The use cases look up the same repository token, so they share one repository.
  sl.registerLazySingleton(getNoteToken, () => new GetNote(sl.get(noteRepositoryToken)));
  sl.registerLazySingleton(saveNoteToken, () => new SaveNote(sl.get(noteRepositoryToken)));
  sl.registerLazySingleton(deleteNoteToken, () => new DeleteNote(sl.get(noteRepositoryToken)));
}
