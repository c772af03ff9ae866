import type { NodeSelectionService } from '#/core/nodes/node_selection_service';
import type { ProfileId } from '#/core/profile/profile_id';
import type { ActiveWalletStore } from '#/core/registry/active_wallet_store';
import type { WalletDataPurger } from '#/core/registry/wallet_data_purger';
import type { WalletRegistry } from '#/core/registry/wallet_registry';
import type { PinHasher } from '#/core/security/pin_hasher';
import type { SecretGenerator } from '#/core/security/secret_generator';
import type { WalletSessionManager } from '#/core/session/wallet_session_manager';
import type { SecureStorage } from '#/core/storage/secure_storage';
import type { LifecycleWalletFactory } from '#/core/wallet/lifecycle_wallet';
import type { SeedCaptureHook } from '#/core/wallet/seed_capture_hook';
import type { FileSystem } from '#/platform/files/file_system';

export interface WalletServices {
  readonly walletFactory: LifecycleWalletFactory;
  readonly offlineWalletFactory: LifecycleWalletFactory;
  readonly files: FileSystem;
  readonly storage: SecureStorage;
  readonly session: WalletSessionManager;
  readonly pinHasher: Pick<PinHasher, 'hash'>;
  readonly secrets: SecretGenerator;
  readonly registry: WalletRegistry;
  readonly activeWallet: ActiveWalletStore;
  readonly nodes: Pick<NodeSelectionService, 'activeNode' | 'pendingAutoPick' | 'pendingAutoPickMs'>;
  readonly purger: Pick<WalletDataPurger, 'purge'>;
  readonly seedCapture: SeedCaptureHook;
  /** Resolves when the Zano engine, of which there is one, could take the next wallet. */
  readonly engineIdle: () => Promise<void>;
  /** Fills the places of the duress PINs, so that nobody can tell whether there are any. */
  readonly ensureDummySlots: () => Promise<void>;
  /** The loaded one. */
  readonly profileId: () => ProfileId;
  readonly deleteAllDecoys: () => Promise<void>;
}
