/*
 * Turns settings events into new states for the screen. The bloc starts with what memory already
 * holds, and a load request then adds the slower reads from the settings sources. Renaming,
 * deleting and dismissing the reminder take the wallet id from the current state and change
 * nothing while it is null. A failed rename or deletion comes out as an error that is shown once,
 * except when the bloc can no longer emit; then the sentence goes to a callback that outlives the
 * screen.
 */
import type { DeleteWallet } from '#/core/lifecycle/remove/delete_wallet';
import { type RenameWallet, RenameWalletParams } from '#/core/lifecycle/rename_wallet';
import type { StorageLosses } from '#/core/storage/storage_losses';
import { Bloc, type Emitter } from '#/toolkit/bloc';
import { token } from '#/toolkit/locator';
import {
  SettingsBackupReminderDismissed,
  type SettingsEvent,
  SettingsLoadRequested,
  SettingsWalletDeleteRequested,
  SettingsWalletRenamed,
} from './settings_event';
import { readAll, readAtOnce, type SettingsSources } from './settings_reads';
import { SettingsState } from './settings_state';
import { storeSetting } from './store_setting';

interface SettingsParts extends SettingsSources {
  readonly renameWallet: Pick<RenameWallet, 'call'>;
  readonly deleteWallet: Pick<DeleteWallet, 'call'>;
  readonly losses: Pick<StorageLosses, 'report'>;
  /** Gets the sentence of a deletion that failed after the wallet was closed, which ends this screen. */
  readonly onLateFailure: (message: string) => void;
}

type Emit = Emitter<SettingsState>;

/**
 * What the settings show of the open wallet and the app, and the few changes that need no screen of their own. The
 * switches do without it: see `SettingSwitch`.
 */
export class SettingsBloc extends Bloc<SettingsEvent, SettingsState> {
  readonly #parts: SettingsParts;
  #lastLoad = 0;

  constructor(parts: SettingsParts) {
    super(
      SettingsState.initial.copyWith({
        cloudBackupAvailable: parts.readCloudStatus !== null,
        duressAvailable: parts.duress !== null,
        ...readAtOnce(parts),
      }),
    );
    this.#parts = parts;
    this.on(SettingsLoadRequested, (_, emit) => this.#load(emit));
    this.on(SettingsWalletRenamed, ({ name }, emit) => this.#rename(name.trim(), emit));
    this.on(SettingsWalletDeleteRequested, (_, emit) => this.#delete(emit));
    this.on(SettingsBackupReminderDismissed, (_, emit) => this.#dismissReminder(emit));
  }

  async #load(emit: Emit): Promise<void> {
    this.#lastLoad += 1;
    // Loads can overlap, as when a page closes while an earlier read still runs. If load 1
    // finishes after load 2 has begun, 1 no longer equals `#lastLoad` and its older answers are
    // dropped.
    const load = this.#lastLoad;
    emit(this.state.copyWith({ status: 'loading', ...readAtOnce(this.#parts) }));
    const settings = await readAll(this.#parts);
    if (load === this.#lastLoad) {
      emit(this.state.copyWith({ status: 'loaded', ...settings }));
    }
  }

  async #rename(displayName: string, emit: Emit): Promise<void> {
    const { activeWalletId: walletId } = this.state;
    // The name arrives trimmed, so one made only of spaces ends here too and the old name stays.
    if (walletId === null || displayName === '') {
      return;
    }
    const result = await this.#parts.renameWallet.call(new RenameWalletParams({ walletId, displayName }));
    if (result.ok) {
      // The registry has the last word on the stored name; the typed one serves only if the record
      // is gone by now.
      const walletName = this.#parts.registry.byId(walletId)?.displayName ?? displayName;
      emit(this.state.copyWith({ walletName }));
    } else {
      this.#signal(result.failure.localizedMessage(), emit);
    }
  }

  async #delete(emit: Emit): Promise<void> {
    const { activeWalletId } = this.state;
    const result = activeWalletId === null ? null : await this.#parts.deleteWallet.call(activeWalletId);
    if (!result || result.ok) {
      return;
    }
    const message = result.failure.localizedMessage();
    // `isDone` is checked after the wait, since a deletion closes the wallet and may take this
    // bloc with it.
    if (emit.isDone) {
      this.#parts.onLateFailure(message);
    } else {
      this.#signal(message, emit);
    }
  }

  async #dismissReminder(emit: Emit): Promise<void> {
    const { activeWalletId } = this.state;
    const { backupReminder, losses } = this.#parts;
    if (activeWalletId !== null) {
      // `storeSetting` never rejects, so the card goes away even when the snooze could not be
      // written.
      await storeSetting(backupReminder.snooze(activeWalletId), losses);
      emit(this.state.copyWith({ showBackupReminder: false }));
    }
  }

  /** Silence follows at once, or the same sentence given again would be no change. */
  #signal(error: string, emit: Emit): void {
    emit(this.state.copyWith({ error }));
    emit(this.state.copyWith({}));
  }
}

export const settingsBlocToken = token<SettingsBloc>('SettingsBloc');
