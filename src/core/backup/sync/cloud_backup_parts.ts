/*
 * Declares, in types alone, what the jobs of the backup are handed: stores and services first,
 * then the same set with helpers, a progress callback and the reasons on top. Because the second
 * interface extends the first, whoever holds the tools has the parts too. A job can ask for just
 * the members that it uses, as `captureMissing` does with `Pick`.
 */
import type { DeviceClock } from '#/platform/clock/device_clock';
import type { SecureRandom } from '../../crypto/secure_random';
import type { DecoyProfiles } from '../../profile/decoy_profiles';
import type { WalletRegistry } from '../../registry/wallet_registry';
import type { BackupKeysetStore } from '../seeds/backup_keyset_store';
import type { SeedCaptureService } from '../seeds/seed_capture_service';
import type { SeedOutbox } from '../seeds/seed_outbox';
import type { BackupGenerationStore } from '../transport/backup_generation_store';
import type { BackupPublisher } from './backup_publisher';
import type { BaselineKeeper } from './baseline_keeper';
import type { DecoySeeds } from './decoy_seeds';
import type { DoomedObjects } from './doomed_objects';
import type { GenerationIndex } from './generation_index';
import type { LocalStores } from './local_state';
import type { RemoteCatalog } from './remote_catalog';
import type { SyncReasons } from './sync_reasons';
import type { SyncStateStore } from './sync_state_store';
import type { TipResolver } from './tip_resolver';

export interface CloudBackupParts extends LocalStores {
  readonly registry: WalletRegistry;
  readonly store: BackupGenerationStore;
  readonly keysets: BackupKeysetStore;
  readonly outbox: SeedOutbox;
  /**
   * Narrowed to four methods, so an object with just these will do. `captureMissing` calls
   * `dropUnopenable` before `captureAll`.
   */
  readonly capture: Pick<
    SeedCaptureService,
    'captureAll' | 'captureWallet' | 'disenrolLocally' | 'dropUnopenable'
  >;
  readonly states: SyncStateStore;
  readonly index: GenerationIndex;
  readonly baselines: BaselineKeeper;
  /** Null: there are no decoys. */
  readonly decoys: DecoySeeds | null;
  readonly renameDecoysOf: DecoyProfiles['renameDecoysOf'];
  /**
   * Wall time only. Gaps between runs are measured with `elapsed`, which the scheduler takes from
   * a clock of its own.
   */
  readonly clock: Pick<DeviceClock, 'now'>;
  readonly random: SecureRandom;
}

/** What the jobs of the backup work with. */
export interface CloudBackupTools extends CloudBackupParts {
  readonly doomed: DoomedObjects;
  readonly catalog: RemoteCatalog;
  readonly tips: TipResolver;
  readonly publisher: BackupPublisher;
  /** For whoever looks at the backup while phrases are read. */
  readonly onCaptureProgress: (done: number, total: number) => void;
  readonly reasons: SyncReasons;
}
