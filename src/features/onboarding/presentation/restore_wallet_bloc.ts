/*
 * Turns a submitted form into one call of restoreWallet and tells its course as states. #check
 * comes first and can end a submission as a refusal in "editing"; otherwise #restore goes through
 * "restoring" to "restored", "locked" or "failure". The state's skipPin decides in both whether
 * the PINs count. The identity's createdAt serves as the present time, both for the limit on a
 * typed height and for the estimate from a date.
 */
import { chainCapabilities } from '#/config/chain_capabilities';
import { Validators } from '#/core/address/validators';
import type { CoinType } from '#/core/coins/coin_type';
import { RestoreDiscoveryFailure } from '#/core/error/restore_discovery';
import type { NewWalletIdentity } from '#/core/lifecycle/add/new_wallet_identity';
import type { RestoreWallet } from '#/core/lifecycle/add/restore_wallet';
import { RestoreWalletParams } from '#/core/lifecycle/add/restore_wallet_params';
import { AppLockedFailure } from '#/core/lifecycle/app_locked_failure';
import { errorType } from '#/core/utils/error_type';
import { AppLogger } from '#/core/utils/logger';
import { clockMarginMs } from '#/core/wallet/estimate_restore_height';
import { isBeyondChain } from '#/core/wallet_data/is_beyond_chain';
import { restoreHeightEstimatorFor } from '#/core/wallet_data/restore_height_estimator_for';
import { AddWalletMessages } from '#/l10n/add_wallet_messages';
import { Bloc, type Emitter } from '#/toolkit/bloc';
import { token } from '#/toolkit/locator';
import {
  type RestoreWalletEvent,
  RestoreWalletPinDropped,
  RestoreWalletStarted,
  RestoreWalletSubmitted,
} from './restore_wallet_event';
import { type RestoreErrorKind, RestoreWalletState } from './restore_wallet_state';

const recentMs = 30 * 86_400_000;

interface RestoreWalletParts {
  readonly restoreWallet: Pick<RestoreWallet, 'call'>;
  /** Stays the same for all tries. */
  readonly identity: NewWalletIdentity;
  readonly hasAppPin: () => Promise<boolean>;
}

/** Restores one wallet from its phrase, the first one together with the app's PIN. */
export class RestoreWalletBloc extends Bloc<RestoreWalletEvent, RestoreWalletState> {
  readonly #parts: RestoreWalletParts;

  constructor(parts: RestoreWalletParts) {
    super(RestoreWalletState.initial(parts.identity.coin));
    this.#parts = parts;
    this.on(RestoreWalletStarted, async (_, emit) => {
      if (await this.#hasAppPin()) {
        // The state is read after the wait, so that a refusal that came meanwhile is kept. A "no"
        // needs no state, since skipPin starts as false.
        emit(this.state.copyWith({ skipPin: true }));
      }
    });
    // The count of rejections stays, so that listeners who compare it see no new refusal.
    this.on(RestoreWalletPinDropped, (_, emit) => emit(this.state.copyWith({ status: 'editing' })));
    this.on(RestoreWalletSubmitted, async (submitted, emit) => {
      const error = this.#check(submitted);
      if (error) {
        emit(this.state.rejected('editing', error.message, error.kind));
      } else {
        await this.#restore(submitted, emit);
      }
    });
  }

  /** In doubt the user chooses a PIN, which is stored only if there is none. */
  async #hasAppPin(): Promise<boolean> {
    try {
      return await this.#parts.hasAppPin();
    } catch (error) {
      AppLogger.w(`Restore wallet: not known whether there is a PIN (${errorType(error)}).`);
      return false;
    }
  }

  #check({ phrase, pin, confirmPin, restoreHeight }: RestoreWalletSubmitted): {
    readonly message: string;
    readonly kind: RestoreErrorKind;
  } | null {
    const { coin, skipPin } = this.state;
    // The first message ends the chain, so a phrase of 13 words for Bitcoin is reported before a
    // wrong height or PIN.
    const error =
      Validators.seedPhrase(phrase, coin) ??
      this.#checkHeight(restoreHeight) ??
      (skipPin ? null : Validators.pin(pin));
    if (error !== null) {
      return { message: error, kind: 'other' };
    }
    // Has a kind of its own because the view stays at the PIN for it, while other refusals lead
    // back to the form.
    const mismatch = skipPin ? null : Validators.pinConfirmation(confirmPin, pin);
    return mismatch === null ? null : { message: mismatch, kind: 'pinMismatch' };
  }

  #checkHeight(height: number | null): string | null {
    const { coin, createdAt } = this.#parts.identity;
    // Null means that no height was typed, and passes; 0 is a height and is tested.
    return height !== null && isBeyondChain(coin, height, new Date(createdAt))
      ? AddWalletMessages.heightBeyondChain
      : null;
  }

  async #restore(submitted: RestoreWalletSubmitted, emit: Emitter<RestoreWalletState>): Promise<void> {
    const { identity, restoreWallet } = this.#parts;
    const { phrase, passphrase, pin } = submitted;
    emit(this.state.copyWith({ status: 'restoring' }));
    // No await lies between #check and this call, so skipPin is the same in both and a PIN that
    // goes on was checked. The words are joined by single blanks, but the passphrase is left
    // alone, as one blank more would lead to another wallet.
    const result = await restoreWallet.call(
      new RestoreWalletParams({
        ...identity,
        seedPhrase: Validators.seedWords(phrase).join(' '),
        passphrase,
        pin: this.state.skipPin ? null : pin,
        restoreHeight: restoreHeightOf(submitted, identity),
      }),
    );
    // A locked app is told apart before the other failures, so that a wallet that is there isn't
    // shown as a failed try.
    if (result.ok) {
      emit(this.state.copyWith({ status: 'restored' }));
    } else if (result.failure instanceof AppLockedFailure) {
      emit(this.state.copyWith({ status: 'locked' }));
    } else {
      const kind = result.failure instanceof RestoreDiscoveryFailure ? 'serverDidNotAnswer' : 'other';
      emit(this.state.rejected('failure', result.failure.words, kind));
    }
  }
}

/** A height that was typed is more exact than one from a date. */
function restoreHeightOf(
  { creationDate, restoreHeight }: RestoreWalletSubmitted,
  { coin, createdAt: now }: Pick<NewWalletIdentity, 'coin' | 'createdAt'>,
): number | null {
  // Such a chain drops both the typed height and the date: Zano with a height of 7 gives null.
  if (!chainCapabilities[coin.name].restoreHeight) {
    return null;
  }
  const estimated = creationDate && restoreHeightEstimatorFor(coin)?.estimate(byAnyClock(creationDate, now));
  // A typed 0 has to win over the estimate, which it would not with "||".
  return restoreHeight ?? estimated ?? null;
}

/**
 * People count back to a recent day from what their device calls today, and that can be ahead. The first server corrects a
 * start beyond its chain, but once the chain has passed it nothing tells that it is too late.
 */
function byAnyClock(day: Date, now: number): Date {
  // Days ahead of now give a negative difference and count as recent too. A day 29 days back is
  // moved by the margin, one exactly 30 days back is not.
  const isRecent = now - day.getTime() < recentMs;
  return isRecent ? new Date(day.getTime() - clockMarginMs) : day;
}

export const restoreWalletBlocToken = token<RestoreWalletBloc, CoinType>('RestoreWalletBloc');
