/*
 * Takes a person from proving who they are, through acknowledging the risk, to the secrets of one
 * wallet. The status goes from 'prompt' over 'authenticating' to 'confirm', then over 'revealing'
 * to 'revealed' or 'withheld', and a failure leads back to the step before. Each wait is followed
 * by a look at the status, because the state may have been cleared meanwhile. Once the phrase is
 * visible or copied, that is reported until one report succeeds.
 */
import { UnexpectedFailure } from '#/core/error/failures';
import { orUnexpected } from '#/core/error/or_unexpected';
import { valueOr } from '#/core/error/result';
import { PinCooldown } from '#/core/security/pin_cooldown';
import type { CheckSeedReauthOptions } from '#/core/seed_access/check_seed_reauth_options';
import type { FetchSeed } from '#/core/seed_access/fetch_seed';
import type { ReauthenticateForSeed } from '#/core/seed_access/reauthenticate_for_seed';
import { ViewSeedParams } from '#/core/seed_access/view_seed_params';
import { errorType } from '#/core/utils/error_type';
import { AppLogger } from '#/core/utils/logger';
import { Bloc, type Emitter } from '#/toolkit/bloc';
import { token } from '#/toolkit/locator';
import {
  ViewSeedCleared,
  ViewSeedConfirmToggled,
  type ViewSeedEvent,
  ViewSeedPhraseCopied,
  ViewSeedReauthWithBiometrics,
  ViewSeedReauthWithPassword,
  ViewSeedRevealRequested,
  ViewSeedSecretToggled,
  ViewSeedStarted,
} from './view_seed_event';
import { type SecretField, ViewSeedState } from './view_seed_state';

interface ViewSeedParts {
  readonly checkOptions: CheckSeedReauthOptions;
  readonly reauthenticate: ReauthenticateForSeed;
  readonly fetchSeed: FetchSeed;
  readonly walletId?: string;
  /** Called once the user has seen or copied the phrase, until it succeeds. */
  readonly onPhraseShown?: () => Promise<void>;
}

type Emit = Emitter<ViewSeedState>;

/** Leads from the PIN to a wallet's secrets. */
export class ViewSeedBloc extends Bloc<ViewSeedEvent, ViewSeedState> {
  readonly #parts: ViewSeedParts;
  readonly #params: ViewSeedParams;
  /**
   * Kept outside the state, so clearing the screen does not cause a second report.
   */
  #isPhraseReported = false;

  constructor(parts: ViewSeedParts) {
    super(ViewSeedState.initial);
    this.#parts = parts;
    // A template without a PIN. Each attempt works on a copy, so an entered PIN is not kept here.
    this.#params = new ViewSeedParams({
      walletId: parts.walletId ?? 'primary',
      pin: null,
      biometric: false,
    });
    this.on(ViewSeedStarted, (_, emit) => this.#checkOptions(emit));
    this.on(ViewSeedReauthWithBiometrics, (_, emit) =>
      this.#reauthenticate(this.#params.copyWith({ biometric: true }), emit),
    );
    this.on(ViewSeedReauthWithPassword, ({ pin }, emit) =>
      this.#reauthenticate(this.#params.copyWith({ pin }), emit),
    );
    this.on(ViewSeedConfirmToggled, ({ confirmed }, emit) => emit(this.state.copyWith({ confirmed })));
    this.on(ViewSeedRevealRequested, (_, emit) => this.#reveal(emit));
    this.on(ViewSeedSecretToggled, ({ field }, emit) => this.#toggle(field, emit));
    this.on(ViewSeedPhraseCopied, () => this.#reportPhrase());
    // Back to the start in one go: material, unmasked fields and the acknowledged risk all
    // disappear together.
    this.on(ViewSeedCleared, (_, emit) => emit(ViewSeedState.initial));
  }

  /**
   * A check that fails counts as having no biometrics, which leaves the PIN as the way in.
   */
  async #checkOptions(emit: Emit): Promise<void> {
    const answer = await orUnexpected(() => this.#parts.checkOptions.call(this.#params));
    const biometricAvailable = valueOr(answer, false);
    // The message is a one-shot field that a copy resets to null unless it is named. It is read
    // after the wait, so a refusal that came during the check is kept too.
    const { errorMessage } = this.state; // The refusal of a PIN stays in sight.
    emit(this.state.copyWith({ biometricChecked: true, biometricAvailable, errorMessage }));
  }

  async #reauthenticate(params: ViewSeedParams, emit: Emit): Promise<void> {
    emit(this.state.copyWith({ status: 'authenticating' }));
    const answer = await orUnexpected(() => this.#parts.reauthenticate.call(params));
    // Clearing has set the status back to 'prompt'; going on would open the next step for a screen
    // that is gone.
    if (this.state.status !== 'authenticating') {
      return;
    }
    if (answer.ok) {
      emit(this.state.copyWith({ status: 'confirm' }));
      return;
    }
    const { failure } = answer;
    // A cancelled or refused biometric attempt only sets its flag, and words appear just for an
    // unexpected failure. A refused PIN always brings its words and whatever cooldown follows from
    // the failure.
    const refusal = params.biometric
      ? { biometricFailed: true, errorMessage: failure instanceof UnexpectedFailure ? failure.words : null }
      : { errorMessage: failure.words, pinCooldown: PinCooldown.after(failure) };
    emit(this.state.copyWith({ status: 'prompt', ...refusal }));
  }

  async #reveal(emit: Emit): Promise<void> {
    const { status, confirmed } = this.state;
    // Also stops a second request during 'revealing', so the secrets are not fetched twice at
    // once.
    if (status !== 'confirm' || !confirmed) {
      return;
    }
    emit(this.state.copyWith({ status: 'revealing' }));
    const answer = await orUnexpected(() => this.#parts.fetchSeed.call(this.#params));
    // Secrets that arrive after a clear must not get into the state again.
    if (this.state.status !== 'revealing') {
      return;
    }
    if (!answer.ok) {
      emit(this.state.copyWith({ status: 'confirm', errorMessage: answer.failure.words }));
      return;
    }
    const { isAvailable, material } = answer.value;
    emit(this.state.copyWith(isAvailable ? { status: 'revealed', material } : { status: 'withheld' }));
  }

  async #toggle(field: SecretField, emit: Emit): Promise<void> {
    // A copy, since the set in the current state must not change under those who hold it.
    const revealed = new Set(this.state.revealed);
    // Deleting tells whether the field was there. From an empty set 'seed' gives false, so it was
    // masked and is added; the next time it gives true and stays removed.
    const wasMasked = !revealed.delete(field);
    if (wasMasked) {
      revealed.add(field);
    }
    emit(this.state.copyWith({ revealed }));
    if (wasMasked && field === 'seed') {
      await this.#reportPhrase();
    }
  }

  async #reportPhrase(): Promise<void> {
    const { onPhraseShown } = this.#parts;
    const { status, seedWords } = this.state;
    // A wallet can reveal keys without having a phrase, and then there is nothing to report.
    if (!onPhraseShown || this.#isPhraseReported || status !== 'revealed' || seedWords.length === 0) {
      return;
    }
    // Set before the wait, so that copying while the first report is under way does not start
    // another.
    this.#isPhraseReported = true;
    try {
      await onPhraseShown();
    } catch (error) {
      // Lets the next showing or copying try again.
      this.#isPhraseReported = false;
      AppLogger.w(`ViewSeed: could not record the phrase as shown (${errorType(error)}).`);
    }
  }
}

export const viewSeedBlocToken = token<ViewSeedBloc>('ViewSeedBloc');
