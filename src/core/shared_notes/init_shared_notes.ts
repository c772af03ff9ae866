/*
 * Builds the sync service from the device, the preferences and what the locator holds, starts it
 * and ties it to the app's lifecycle. The session manager, the notes data source and the storage
 * losses are fetched right here, so they must be registered before this runs.
 */
import { Env } from '#/config/env';
import type { Device } from '#/platform/device';
import { sl } from '#/toolkit/locator';
import { sharedNotesDataSourceToken } from '../database/shared_notes_data_source';
import type { AppPreferences } from '../preferences/stored_keys';
import { walletSessionManagerToken } from '../session/wallet_session_manager';
import { storageLossesToken } from '../storage/storage_losses';
import { SharedNotesConfigStore } from './shared_notes_config_store';
import type { SharedNotesParts } from './shared_notes_parts';
import { SharedNotesSyncService, sharedNotesSyncServiceToken } from './shared_notes_sync_service';

/** It follows the open wallet and the app's way to the background and back from now on. */
export function initSharedNotes(
  { clock, http, lifecycle }: Device,
  preferences: AppPreferences,
  loadLocalNotes: SharedNotesParts['loadLocalNotes'],
): void {
  const service = new SharedNotesSyncService({
    session: sl.get(walletSessionManagerToken),
    config: new SharedNotesConfigStore(preferences),
    store: sl.get(sharedNotesDataSourceToken),
    http,
    apiUrl: Env.notesApiUrl,
    clock,
    loadLocalNotes,
    losses: sl.get(storageLossesToken),
  });
  service.start();
  // States other than these two leave the service as it is.
  lifecycle.observe((state) => {
    if (state === 'paused') {
      service.pause();
    } else if (state === 'resumed') {
      service.resume();
    }
  });
  // Comes after the start, so whoever gets the service from the locator gets one that already
  // runs.
  sl.registerSingleton(sharedNotesSyncServiceToken, service);
}
