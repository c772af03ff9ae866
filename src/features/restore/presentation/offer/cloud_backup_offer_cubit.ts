/*
 * Decides whether the backup is worth offering, turns it on when asked and finds out whether the
 * new wallet is covered. The status goes from 'checking' to 'offering' or 'skipped', and from
 * 'offering' through 'turningOn' to 'on', or back to 'offering' with an error. Failures of the
 * service and the store are logged and end in a state instead of reaching the caller.
 */
import type { CloudBackupService } from '#/core/backup/sync/cloud_backup_service';
import type { SyncOutcome } from '#/core/backup/sync/sync_outcome';
import type { BackupGenerationStore } from '#/core/backup/transport/backup_generation_store';
import type { NetworkInfo } from '#/core/network/network_info';
import { errorType } from '#/core/utils/error_type';
import { AppLogger } from '#/core/utils/logger';
import { Cubit } from '#/toolkit/bloc';
import { token } from '#/toolkit/locator';
import { orUnreachable } from '../or_unreachable';
import { type CloudBackupOfferError, offerErrorOf, offerErrorOfSync } from './cloud_backup_offer_error';
import { CloudBackupOfferState } from './cloud_backup_offer_state';

interface CloudBackupOfferParts {
  readonly service: Pick<CloudBackupService, 'enable' | 'status'>;
  readonly store: Pick<BackupGenerationStore, 'accountStatus' | 'provider'>;
  /** The wallet that was just created. */
  readonly newWalletId: () => string | null;
  readonly network: Pick<NetworkInfo, 'isConnected'>;
}

/** Offers the cloud backup after the first wallet, and says whether that wallet is safe then. */
export class CloudBackupOfferCubit extends Cubit<CloudBackupOfferState> {
  readonly #parts: CloudBackupOfferParts;

  constructor(parts: CloudBackupOfferParts) {
    const { provider } = parts.store;
    super(new CloudBackupOfferState({ provider, status: 'checking', walletCovered: false, error: null }));
    this.#parts = parts;
  }

  async check(): Promise<void> {
    if (this.state.status === 'checking') {
      const status = (await this.#isWorthwhile()) ? 'offering' : 'skipped';
      this.emit(this.state.copyWith({ status }));
    }
  }

  async turnOn(): Promise<void> {
    if (this.state.status !== 'offering') {
      return;
    }
    // Leaves 'offering' before the first await, so a second press meanwhile returns at the guard
    // above. The error of an earlier try goes too.
    this.emit(this.state.copyWith({ status: 'turningOn', error: null }));
    const { network, newWalletId, service } = this.#parts;
    let outcome: SyncOutcome | null = null;
    let error: CloudBackupOfferError | null = null;
    try {
      ({ outcome } = await service.enable());
    } catch (cause) {
      AppLogger.w(`CloudBackupOffer: enable failed (${errorType(cause)}).`);
      error = offerErrorOf(cause);
    }
    // An error that enable threw is kept; the outcome is looked at only when there was none.
    error ??= offerErrorOfSync(outcome);
    // Without an error the network isn't asked. An 'offline' becomes 'unreachable' if the device
    // is connected.
    error &&= await orUnreachable(error, network);
    const backup = await this.#readStatus();
    // The status read afterwards decides, not the outcome: a sync can fail and still leave the
    // backup on. An unreadable status counts as off, and 'offering' lets the person try again.
    if (!backup?.enabled) {
      this.emit(this.state.copyWith({ status: 'offering', error: error ?? 'generic' }));
      return;
    }
    const walletId = newWalletId();
    const walletCovered = walletId !== null && backup.covers(walletId);
    // Coverage outweighs a failed sync: if enable ended 'offline' but the backup covers the
    // wallet, no error is shown.
    this.emit(
      this.state.copyWith({
        status: 'on',
        walletCovered,
        error: walletCovered ? null : error,
      }),
    );
  }

  /**
   * An enabled backup answers before the store is asked, and an error from either means no offer.
   */
  async #isWorthwhile(): Promise<boolean> {
    const { service, store } = this.#parts;
    try {
      if ((await service.status()).enabled) {
        return false;
      }
      const { status } = await store.accountStatus();
      // Elsewhere the sign-in belongs to switching the backup on.
      const needsAccount = status === 'noAccount' && store.provider === 'icloud';
      return !['unsupported', 'restricted', 'wrongPassword'].includes(status) && !needsAccount;
    } catch (error) {
      AppLogger.w(`CloudBackupOffer: availability unreadable (${errorType(error)}).`);
      return false;
    }
  }

  async #readStatus() {
    try {
      return await this.#parts.service.status();
    } catch (error) {
      AppLogger.w(`CloudBackupOffer: status unreadable (${errorType(error)}).`);
      return null;
    }
  }
}

export const cloudBackupOfferCubitToken = token<CloudBackupOfferCubit>('CloudBackupOfferCubit');
