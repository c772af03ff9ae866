import type { ValueListenable } from '#/toolkit/change_notifier';
import { token } from '#/toolkit/locator';
import type { Stream } from '#/toolkit/stream';
import type { AssetBalance } from '../assets/asset_balance';
import type { CoinType } from '../coins/coin_type';
import type { Node } from './node';
import type { PaymentStanding } from './payments/payment_under_way';
import type { SyncStatus } from './sync_status';
import type { WalletKeyMaterial } from './wallet_key_material';

/** A choice of keys that only the chain understands, as backups carry it. */
export type WalletDerivation = Readonly<Record<string, unknown>>;

export interface WalletRestore {
  readonly seed: string;
  readonly passphrase: string;
  /** Chains that don't scan from a height take no notice of it. */
  readonly restoreHeight?: number | null;
  readonly derivation?: WalletDerivation | null;
}

/**
 * The wallet of one chain, over one file. It lives once: `open`, `generate` or `restore`, then `connectToNode` and
 * `startSync`, at last `close` or `closeForSwitch`. What more a chain can do is asked for with `capabilityOf`.
 *
 * Operations throw an `AppException`, mostly a `WalletException`; those of a closed wallet throw too. Whoever waited for
 * one looks at `isClosed` again.
 */
export interface LifecycleWallet {
  readonly coin: CoinType;
  readonly isClosed: boolean;

  /** Opens the file that is there. */
  open(): Promise<void>;
  /** Makes a new wallet and gives its seed phrase. Throws when the wallet is open already. */
  generate(): Promise<string>;
  /** Makes the wallet of this phrase. Throws when the wallet is open already. */
  restore(restore: WalletRestore): Promise<void>;
  /** Writes the wallet's state to its files. */
  store(): Promise<void>;
  /** Closes the wallet and sets its engine free. */
  close(): Promise<void>;
  /** The same because another wallet is to open now: a long scan is cut short. */
  closeForSwitch(): Promise<void>;

  connectToNode(node: Node): Promise<void>;
  /** Of the node that the wallet asks now, which it may have gone to by itself. Null: it never gets one. */
  readonly nodeUrl: string | null;
  startSync(): Promise<void>;
  /** While the app is in the background. */
  pauseSync(): Promise<void>;
  resumeSync(): Promise<void>;
  /** Reads the history anew. */
  rescan(): Promise<void>;

  /** Every status from now on; ends when the wallet is closed. */
  readonly syncStatus: Stream<SyncStatus>;
  readonly currentSyncStatus: SyncStatus;
  /** The latest look at the chain has failed, or takes long. The status tells only when several have failed. */
  readonly isNodeInDoubt: ValueListenable<boolean>;
  /** A pass has ended since the wallet was opened, so what it says is not just remembered. */
  readonly hasSyncedThisSession: boolean;
  /** The first scan after a restore runs. Always false for chains without one. */
  readonly isRestoreScanActive: boolean;
  /** Whether the account exists on its chain; null while unknown, and for chains that open no accounts. */
  readonly isAccountActivated: boolean | null;

  /** Throws while the address is not known yet. */
  getAddress(): Promise<string>;
  /** By asset id: all that the wallet holds or shows. */
  getBalances(): Promise<ReadonlyMap<string, AssetBalance>>;
  /** What became of its payment for the bill, swap or sale with this key. Null: it knows of none, or it was long ago. */
  whatBecameOf(paysFor: string): PaymentStanding | null;
  getKeyMaterial(seedPassword?: string): Promise<WalletKeyMaterial>;
  /** The phrase that restores this wallet elsewhere. */
  getRestoreInfo(seedPassword: string): Promise<string>;
}

/** The open wallet, as features hold it. */
export type WalletBase = LifecycleWallet;

/** Gives the open wallet at each request and throws when there is none. */
export const walletBaseToken = token<WalletBase>('WalletBase');

export interface WalletLocation {
  readonly coin: CoinType;
  readonly path: string;
  readonly password: string;
}

/** Makes the object for a wallet's file, with the chain's code loaded at its first use. It opens nothing. */
export type LifecycleWalletFactory = (location: WalletLocation) => Promise<LifecycleWallet>;

export const walletFactoryToken = token<LifecycleWalletFactory>('LifecycleWalletFactory');

/** Its wallets never get a node, where the chain allows that: for looking into wallets and for restoring them. */
export const offlineWalletFactoryToken = token<LifecycleWalletFactory>('LifecycleWalletFactory offline');
