/*
 * Builds the objects with which a test reads a cloud account, all over one store, one file system
 * and one secret store. The result holds `files` and `secrets` too, so a whole earlier result can
 * be passed as the options: that gives fresh objects over the same stored data.
 */
import { FakeFileSystem } from '#/platform/files/fake_file_system';
import { FakeSecretStore } from '#/platform/secret_store/fake_secret_store';
import { RestorePlanner } from '../../restore/restore_planner';
import { BackupKeysetStore } from '../../seeds/backup_keyset_store';
import type { BackupGenerationStore } from '../../transport/backup_generation_store';
import { DoomedObjects } from '../doomed_objects';
import { GenerationIndex } from '../generation_index';
import { RemoteCatalog } from '../remote_catalog';
import { SyncStateStore } from '../sync_state_store';
import { TipResolver } from '../tip_resolver';
import { writerBuild } from '../writer_build';

const folder = '/support/cloud_backup';

/** What a device reads the account with. The same files and secrets: the same device after a restart. */
export function newAccountReader(
  store: BackupGenerationStore,
  { files = new FakeFileSystem(), secrets = new FakeSecretStore() } = {},
) {
  const keysets = new BackupKeysetStore(secrets);
  // One index for the catalog, the tips and the planner, so they work on the same notes instead of
  // each having its own.
  const index = new GenerationIndex(files, folder);
  const states = new SyncStateStore(files, folder, () => 'dev_here');
  const doomed = new DoomedObjects(store, states);
  const catalog = new RemoteCatalog({ store, keysets, index, doomed });
  const tips = new TipResolver({ store, index, writerBuild });
  const planner = new RestorePlanner({ store, keysets, index });
  return { catalog, doomed, files, index, keysets, planner, secrets, states, tips };
}
