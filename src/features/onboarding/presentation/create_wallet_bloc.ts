/*
 * Turns the page's events into the states of creating one wallet. Starting asks whether the app
 * has a PIN: if so, the wallet is created at once without one; if not, the bloc waits for a PIN
 * and its confirmation; if nobody can say, it fails. Both ways to a wallet meet in `#create`,
 * which ends in "created", "locked" or "failure". A retry is a new start or a new submission, with
 * the same identity.
 */
import { Validators } from '#/core/address/validators';
import type { CoinType } from '#/core/coins/coin_type';
import type { CreateWallet } from '#/core/lifecycle/add/create_wallet';
import { CreateWalletParams } from '#/core/lifecycle/add/create_wallet_params';
import type { NewWalletIdentity } from '#/core/lifecycle/add/new_wallet_identity';
import { AppLockedFailure } from '#/core/lifecycle/app_locked_failure';
import type { PinHasher } from '#/core/security/pin_hasher';
import { errorType } from '#/core/utils/error_type';
import { AppLogger } from '#/core/utils/logger';
import { PhaseTimer } from '#/core/utils/phase_timer';
import { KitMessages } from '#/l10n/kit_messages';
import { Bloc, type Emitter } from '#/toolkit/bloc';
import { token } from '#/toolkit/locator';
import {
  type CreateWalletEvent,
  CreateWalletPinEntered,
  CreateWalletPinSubmitted,
  CreateWalletStarted,
} from './create_wallet_event';
import { CreateWalletState } from './create_wallet_state';

interface CreateWalletParts {
  readonly createWallet: Pick<CreateWallet, 'call'>;
  /** Stays the same for all tries. */
  readonly identity: NewWalletIdentity;
  /**
   * Asked again at every start, so a retry can get another answer. It may reject.
   */
  readonly hasAppPin: () => Promise<boolean>;
  /**
   * Hashing begins with the first entry, while the user is still repeating the PIN.
   */
  readonly pinHasher: Pick<PinHasher, 'prepare' | 'forgetPrepared'>;
}

type Emit = Emitter<CreateWalletState>;

/** Creates one wallet, the first one together with the app's PIN. */
export class CreateWalletBloc extends Bloc<CreateWalletEvent, CreateWalletState> {
  readonly #parts: CreateWalletParts;

  constructor(parts: CreateWalletParts) {
    super(CreateWalletState.initial);
    this.#parts = parts;
    this.on(CreateWalletStarted, (_, emit) => this.#start(emit));
    this.on(CreateWalletPinEntered, ({ pin }, emit) => {
      emit(this.state.copyWith({ status: 'pin' })); // What was wrong with the PIN before is over.
      // An entry such as "12345x" would be refused at submission anyway, so no hash is prepared
      // for it.
      if (Validators.pin(pin) === null) {
        parts.pinHasher.prepare(pin);
      }
    });
    this.on(CreateWalletPinSubmitted, async ({ pin, confirmation }, emit) => {
      // The PIN itself is checked before the repetition: "12345" entered twice is too short, while
      // "123456" and "111111" don't match.
      const error = Validators.pin(pin) ?? Validators.pinConfirmation(confirmation, pin);
      if (error === null) {
        await this.#create(pin, emit);
      } else {
        // `rejected` also counts up. With the message alone, the same mistake made twice would
        // give two equal states, and the second would go unnoticed.
        emit(this.state.rejected('pin', error));
      }
    });
  }

  override close(): void {
    // A prepared hash must not outlive the page, whether or not a wallet was made.
    this.#parts.pinHasher.forgetPrepared();
    super.close();
  }

  async #start(emit: Emit): Promise<void> {
    // On the first start this equals the initial state and nothing is heard of it; on a retry it
    // takes the old failure away.
    emit(this.state.copyWith({ status: 'initializing' }));
    const hasAppPin = await this.#hasAppPin();
    // Null has to be told from false here, or an unreadable answer would lead to choosing a PIN.
    if (hasAppPin === null) {
      // Who chose a PIN now might find it refused later, because there is another one.
      emit(this.state.copyWith({ skipBiometric: true }).rejected('failure', KitMessages.unexpectedError));
    } else if (hasAppPin) {
      // Set before creating, because the view chooses between waiting and the PIN step by it as
      // soon as the status is "generating".
      emit(this.state.copyWith({ skipBiometric: true }));
      await this.#create(null, emit);
    } else {
      // Sets `skipBiometric` back, which an earlier failed start may have left true.
      emit(this.state.copyWith({ status: 'pin', skipBiometric: false }));
    }
  }

  /** Null when that can't be read. */
  async #hasAppPin(): Promise<boolean | null> {
    try {
      // The `await` keeps a rejection inside this `try`; a bare return would hand it on to the
      // caller.
      return await this.#parts.hasAppPin();
    } catch (error) {
      AppLogger.w(`Create wallet: not known whether there is a PIN (${errorType(error)}).`);
      return null;
    }
  }

  async #create(pin: string | null, emit: Emit): Promise<void> {
    const { createWallet, identity } = this.#parts;
    emit(this.state.copyWith({ status: 'generating' }));
    const timer = new PhaseTimer();
    // The identity is the same on every try, so a retry asks for the same wallet id and not for a
    // second wallet.
    const result = await createWallet.call(new CreateWalletParams({ ...identity, pin }));
    AppLogger.i(`perf.create.ui coin=${identity.coin.name} toCreated=${timer.totalMs}ms ok=${result.ok}`);
    if (result.ok) {
      emit(this.state.copyWith({ status: 'created' }));
    } else if (result.failure instanceof AppLockedFailure) {
      // This failure is no reason to try again, since the wallet is there already.
      emit(this.state.copyWith({ status: 'locked' }));
    } else {
      emit(this.state.rejected('failure', result.failure.localizedMessage()));
    }
  }
}

/**
 * Takes the coin as its parameter when the bloc is asked for.
 */
export const createWalletBlocToken = token<CreateWalletBloc, CoinType>('CreateWalletBloc');
