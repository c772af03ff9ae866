/*
 * Declares the bundle of collaborators that wallet lifecycle code can be handed: factories,
 * storage, session, registry and a few callbacks. It consists of types alone, so importing it runs
 * nothing. The members are readonly, which fixes the references but not the state of the services
 * behind them. Where `Pick` narrows a class, only the named members can be reached through the
 * bundle, and a test double has to supply no more than those.
 */
import type { FileSystem } from '#/platform/files/file_system';
import type { NodeSelectionService } from '../nodes/node_selection_service';
import type { AppPreferences } from '../preferences/stored_keys';
import type { DecoyProfiles } from '../profile/decoy_profiles';
import type { ProfileId } from '../profile/profile_id';
import type { ActiveWalletStore } from '../registry/active_wallet_store';
import type { WalletDataPurger } from '../registry/wallet_data_purger';
import type { WalletRegistry } from '../registry/wallet_registry';
import type { PinHasher } from '../security/pin_hasher';
import type { SecretGenerator } from '../security/secret_generator';
import type { WalletSessionManager } from '../session/wallet_session_manager';
import type { SecureStorage } from '../storage/secure_storage';
import type { LifecycleWalletFactory } from '../wallet/lifecycle_wallet';
import type { SeedCaptureHook } from '../wallet/seed_capture_hook';

export interface WalletServices {
  readonly walletFactory: LifecycleWalletFactory;
  /**
   * Has the same type as `walletFactory`, so the compiler won't notice when the two are swapped.
   */
  readonly offlineWalletFactory: LifecycleWalletFactory;
  readonly files: FileSystem;
  readonly storage: SecureStorage;
  readonly session: WalletSessionManager;
  readonly pinHasher: Pick<PinHasher, 'hash'>;
  readonly secrets: SecretGenerator;
  readonly preferences: AppPreferences;
  readonly registry: WalletRegistry;
  readonly activeWallet: ActiveWalletStore;
  /**
   * Leaves out `addCustomNode` and `selectNode`, so code can't change the choice of node through
   * this field.
   */
  readonly nodes: Pick<NodeSelectionService, 'activeNode' | 'pendingAutoPick' | 'pendingAutoPickMs'>;
  readonly purger: Pick<WalletDataPurger, 'purge'>;
  readonly seedCapture: SeedCaptureHook;
  /** Resolves when the Zano engine, of which there is one, could take the next wallet. */
  readonly engineIdle: () => Promise<void>;
  /** Fills the places of the duress PINs, so that nobody can tell whether there are any. */
  readonly ensureDummySlots: () => Promise<void>;
  /** The loaded one. */
  readonly profileId: () => ProfileId;
  /**
   * Takes its signature from `DecoyProfiles`, so the two can't drift apart.
   */
  readonly renameDecoysOf: DecoyProfiles['renameDecoysOf'];
  readonly deleteAllDecoys: () => Promise<void>;
  /** Never fails. */
  readonly clearWebData: () => Promise<void>;
}
