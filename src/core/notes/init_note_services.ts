/*
 * Registers the services for notes with the locator: the data source on top of the app database,
 * the repository on top of that, and one use case per operation on top of the repository. Each
 * factory looks up its parts only when it runs, so the order of the registrations here is free.
 * The database, the session and the shared notes service must be registered by the time a note
 * service is first asked for.
 */
import { sl } from '#/toolkit/locator';
import { appDatabaseToken } from '../database/app_database';
import { walletSessionManagerToken } from '../session/wallet_session_manager';
import { sharedNotesSyncServiceToken } from '../shared_notes/shared_notes_sync_service';
import { DeleteNote, deleteNoteToken } from './delete_note';
import { GetNote, getNoteToken } from './get_note';
import { noteRepositoryToken } from './note_repository';
import { NoteRepositoryImpl } from './note_repository_impl';
import { NotesLocalDataSource, notesLocalDataSourceToken } from './notes_local_data_source';
import { SaveNote, saveNoteToken } from './save_note';

export function initNoteServices(): void {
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
      }),
  );
  sl.registerLazySingleton(getNoteToken, () => new GetNote(sl.get(noteRepositoryToken)));
  sl.registerLazySingleton(saveNoteToken, () => new SaveNote(sl.get(noteRepositoryToken)));
  sl.registerLazySingleton(deleteNoteToken, () => new DeleteNote(sl.get(noteRepositoryToken)));
}
