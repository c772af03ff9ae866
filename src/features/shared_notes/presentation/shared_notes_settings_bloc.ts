/*
 * Holds the steps from a tapped switch to shared notes: a name must be there, then biometrics or
 * the PIN must be accepted, and only then is the service asked to enable sharing. Switching off
 * needs no proof. The status in the state carries the flow, and it is read again after the check,
 * because other events may have changed it meanwhile. Loading has to come first, as it brings the
 * stored name and whether biometrics can be used.
 */
import type { Failure } from '#/core/error/failures';
import { orUnexpected } from '#/core/error/or_unexpected';
import { valueOr } from '#/core/error/result';
import { PinCooldown } from '#/core/security/pin_cooldown';
import type { CheckSeedReauthOptions } from '#/core/seed_access/check_seed_reauth_options';
import type { ReauthenticateForSeed } from '#/core/seed_access/reauthenticate_for_seed';
import { ViewSeedParams } from '#/core/seed_access/view_seed_params';
import type { WalletSessionManager } from '#/core/session/wallet_session_manager';
import { sanitizeAuthor } from '#/core/shared_notes/sanitize_author';
import type { SharedNotesSyncService } from '#/core/shared_notes/shared_notes_sync_service';
import { Bloc, type Emitter } from '#/toolkit/bloc';
import { token } from '#/toolkit/locator';
import {
  SharedNotesAuthorChanged,
  SharedNotesLoadRequested,
  SharedNotesReauthCancelled,
  SharedNotesReauthWithBiometrics,
  SharedNotesReauthWithPin,
  type SharedNotesSettingsEvent,
  SharedNotesToggled,
} from './shared_notes_settings_event';
import { SharedNotesSettingsState } from './shared_notes_settings_state';

interface SharedNotesSettingsParts {
  readonly sharedNotes: Pick<
    SharedNotesSyncService,
    'isEnabled' | 'author' | 'setAuthor' | 'enable' | 'disable'
  >;
  readonly session: Pick<WalletSessionManager, 'walletId'>;
  readonly checkOptions: Pick<CheckSeedReauthOptions, 'call'>;
  readonly reauthenticate: Pick<ReauthenticateForSeed, 'call'>;
}

type Emit = Emitter<SharedNotesSettingsState>;

/**
 * The common base for each check: it goes to checkOptions as it is, and a copy with either the
 * biometric flag or the PIN goes to reauthenticate.
 */
const params = new ViewSeedParams({ walletId: 'primary', pin: null, biometric: false });

/** Switches the sharing of the open wallet's notes, on only for who can prove to be its owner. */
export class SharedNotesSettingsBloc extends Bloc<SharedNotesSettingsEvent, SharedNotesSettingsState> {
  readonly #parts: SharedNotesSettingsParts;

  constructor(parts: SharedNotesSettingsParts) {
    super(SharedNotesSettingsState.initial);
    this.#parts = parts;
    this.on(SharedNotesLoadRequested, (_, emit) => this.#load(emit));
    this.on(SharedNotesAuthorChanged, ({ text }, emit) => this.#changeAuthor(sanitizeAuthor(text), emit));
    this.on(SharedNotesToggled, ({ isOn }, emit) => (isOn ? this.#ask(emit) : this.#disable(emit)));
    this.on(SharedNotesReauthWithBiometrics, (_, emit) =>
      this.#reauthenticate(params.copyWith({ biometric: true }), emit, () => ({ biometricFailed: true })),
    );
    this.on(SharedNotesReauthWithPin, ({ pin }, emit) =>
      this.#reauthenticate(params.copyWith({ pin }), emit, (failure) => ({
        error: 'wrongPin',
        pinCooldown: PinCooldown.after(failure),
      })),
    );
    // Leaving 'authenticating' is also what makes a check still under way count for nothing. The
    // pinCooldown isn't touched, so a cooldown is still there when the PIN is asked for again.
    this.on(SharedNotesReauthCancelled, (_, emit) =>
      emit(this.state.copyWith({ status: 'ready', enabled: false, biometricFailed: false, error: null })),
    );
  }

  async #load(emit: Emit): Promise<void> {
    const { checkOptions, session, sharedNotes } = this.#parts;
    const { walletId } = session;
    // With no wallet open there is nothing to read, and biometrics stay unchecked.
    if (walletId === null) {
      emit(this.state.copyWith({ status: 'ready' }));
      return;
    }
    // At once, so that the switch doesn't move by itself a moment later.
    emit(
      this.state.copyWith({
        enabled: sharedNotes.isEnabled(walletId),
        author: sharedNotes.author(walletId),
      }),
    );
    // A failed or throwing check counts as no biometrics, which leaves the PIN as the way in.
    const biometricAvailable = valueOr(await orUnexpected(() => checkOptions.call(params)), false);
    // The switch works during the wait above. If it was tapped then, the status is already
    // 'reauth', and setting 'ready' would take the PIN page away again.
    const status = this.state.status === 'loading' ? 'ready' : this.state.status;
    emit(this.state.copyWith({ status, biometricChecked: true, biometricAvailable }));
  }

  async #changeAuthor(author: string, emit: Emit): Promise<void> {
    emit(this.state.copyWith({ author, error: null }));
    const { session, sharedNotes } = this.#parts;
    // The service hears of a new name while sharing is on. With sharing off the name waits in the
    // state for enable, and an emptied field is never passed on, so clearing 'Anna' to type 'Ben'
    // sends no empty name between.
    if (session.walletId !== null && this.state.enabled && author !== '') {
      await sharedNotes.setAuthor(session.walletId, author);
    }
  }

  #ask(emit: Emit): void {
    if (this.state.author === '') {
      emit(this.state.copyWith({ error: 'nameRequired' }));
    } else if (this.state.biometricAvailable) {
      // Goes through the event, so that this first attempt and a retry from the PIN page run the
      // same handler.
      this.add(new SharedNotesReauthWithBiometrics());
    } else {
      emit(this.state.copyWith({ status: 'reauth', error: null }));
    }
  }

  async #disable(emit: Emit): Promise<void> {
    // Emitted before the await, so the switch moves at once.
    emit(this.state.copyWith({ status: 'ready', enabled: false, error: null }));
    await this.#parts.sharedNotes.disable();
  }

  /**
   * Runs one check, whichever the proof. The refusal callback turns a failure into the fields that
   * differ: biometricFailed for biometrics, an error and a cooldown for the PIN. Either way a
   * refusal ends in 'reauth', where the PIN is asked for.
   */
  async #reauthenticate(
    proof: ViewSeedParams,
    emit: Emit,
    refusal: (failure: Failure) => Partial<SharedNotesSettingsState>,
  ): Promise<void> {
    emit(this.state.copyWith({ status: 'authenticating', error: null }));
    const result = await orUnexpected(() => this.#parts.reauthenticate.call(proof));
    // Who has gone back meanwhile doesn't want to share any more.
    if (emit.isDone || this.state.status !== 'authenticating') {
      return;
    }
    if (result.ok) {
      await this.#enable(emit);
    } else {
      emit(this.state.copyWith({ status: 'reauth', ...refusal(result.failure) }));
    }
  }

  async #enable(emit: Emit): Promise<void> {
    emit(this.state.copyWith({ status: 'working' }));
    const result = await this.#parts.sharedNotes.enable(this.state.author);
    // Apart from 'ok', the results are error names themselves: 'walletBusy' gives enabled false
    // and the error 'walletBusy', for which the form has a message.
    const outcome =
      result === 'ok'
        ? { enabled: true, biometricFailed: false, error: null }
        : { enabled: false, error: result };
    emit(this.state.copyWith({ status: 'ready', ...outcome }));
  }
}

export const sharedNotesSettingsBlocToken = token<SharedNotesSettingsBloc>('SharedNotesSettingsBloc');
