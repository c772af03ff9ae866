/*
 * Keeps the state of the direct deposit panel for one wallet address: it reads a stored account,
 * turns the feature on or off, and polls the repository while the panel is shown. The start event
 * sets the address and label that the later handlers use, so it has to come first. Opening the
 * screen starts a timer whose ticks are added as events, and so polls go through the same handler
 * as the tick that follows a successful enable. State is emitted before the store's write is
 * awaited, so a slow disk doesn't hold up the panel.
 */
import type { DirectDepositStore } from '#/core/direct_deposit/direct_deposit_store';
import { type Failure, NetworkFailure, ServerFailure, ValidationFailure } from '#/core/error/failures';
import { errorType } from '#/core/utils/error_type';
import { AppLogger } from '#/core/utils/logger';
import { Bloc, type Emitter } from '#/toolkit/bloc';
import type { Cancel } from '#/toolkit/cancel';
import { token } from '#/toolkit/locator';
import { startPeriodicTimer } from '#/toolkit/timers';
import type { DirectDepositRepository } from '../domain/direct_deposit_repository';
import { recentSettled } from '../domain/recent_settled';
import {
  DirectDepositDisableRequested,
  DirectDepositEnableRequested,
  type DirectDepositEvent,
  DirectDepositPollTicked,
  DirectDepositScreenClosed,
  DirectDepositScreenOpened,
  DirectDepositStarted,
} from './direct_deposit_event';
import { DirectDepositState } from './direct_deposit_state';

interface DirectDepositParts {
  readonly repository: DirectDepositRepository;
  /** Of the profile that the wallet is in, whichever is loaded later. */
  readonly store: DirectDepositStore;
  readonly pollIntervalMs?: number;
}

type Emit = Emitter<DirectDepositState>;

/** The addresses on other chains for one Zano address. While they show, it asks the partner what has arrived. */
export class DirectDepositBloc extends Bloc<DirectDepositEvent, DirectDepositState> {
  readonly #repository: DirectDepositRepository;
  readonly #store: DirectDepositStore;
  readonly #pollIntervalMs: number;
  #zanoAddress = '';
  #label = '';
  /**
   * Does nothing until a timer runs, so closing or restarting needs no check for one.
   */
  #cancelPolls: Cancel = () => {};

  constructor({ pollIntervalMs = 60_000, repository, store }: DirectDepositParts) {
    super(DirectDepositState.initial);
    this.#repository = repository;
    this.#store = store;
    this.#pollIntervalMs = pollIntervalMs;
    this.on(DirectDepositStarted, (event, emit) => this.#start(event, emit));
    this.on(DirectDepositEnableRequested, (_, emit) => this.#enable(emit));
    this.on(DirectDepositDisableRequested, (_, emit) => this.#disable(emit));
    this.on(DirectDepositScreenOpened, () => this.#startPolls());
    this.on(DirectDepositScreenClosed, () => this.#cancelPolls());
    this.on(DirectDepositPollTicked, (_, emit) => this.#poll(emit));
  }

  /**
   * The timer ends first, since a later tick would add an event to a closed bloc.
   */
  override close(): void {
    this.#cancelPolls();
    super.close();
  }

  /**
   * Shows a stored account without asking the repository. The enabled flag alone isn't enough:
   * without an account that has at least one address, the phase becomes disabled.
   */
  #start({ label, zanoAddress }: DirectDepositStarted, emit: Emit): void {
    this.#zanoAddress = zanoAddress;
    this.#label = label;
    const account = this.#store.isEnabled(zanoAddress) ? this.#store.readAccount(zanoAddress) : null;
    emit(
      account && account.addresses.length > 0
        ? this.state.copyWith({ phase: 'enabled', account })
        : this.state.copyWith({ phase: 'disabled' }),
    );
  }

  async #enable(emit: Emit): Promise<void> {
    // A second tap while the first request is under way is dropped, so it sends no second request.
    if (this.state.phase === 'enabling') {
      return;
    }
    emit(this.state.copyWith({ phase: 'enabling', errorMessage: null }));
    const result = await this.#repository.enable(this.#zanoAddress, this.#label);
    if (emit.isDone) {
      return;
    }
    if (!result.ok) {
      const { failure } = result;
      emit(
        this.state.copyWith({
          phase: 'disabled',
          serviceDown: isServiceDown(failure),
          errorMessage: messageOf(failure),
        }),
      );
      return;
    }
    // The write begins here and is awaited last. Its failure ends as a warning inside `kept`, so
    // it can't undo the enabled state.
    const saved = kept(this.#store.saveAccount(this.#zanoAddress, result.value));
    // Prefers what the store holds after the save, and falls back to the answer itself if the
    // store has nothing to read.
    const account = this.#store.readAccount(this.#zanoAddress) ?? result.value;
    emit(this.state.copyWith({ phase: 'enabled', account, serviceDown: false, errorMessage: null }));
    // Asks at once, or the first news would wait for the next timer tick.
    this.add(new DirectDepositPollTicked());
    await saved;
  }

  /**
   * The partner is told nothing: the addresses go on working. The panel still asks whether the service is there, or it could
   * not be turned on again after a bad moment.
   */
  async #disable(emit: Emit): Promise<void> {
    const saved = kept(this.#store.setEnabled(this.#zanoAddress, false));
    emit(this.state.copyWith({ phase: 'disabled', recentSwaps: [] }));
    await saved;
  }

  /**
   * Cancels the earlier timer first, so that opening twice leaves one timer and not two. The first
   * poll runs at once and the others follow at the interval.
   */
  #startPolls(): void {
    this.#cancelPolls();
    const poll = () => this.add(new DirectDepositPollTicked());
    this.#cancelPolls = startPeriodicTimer(this.#pollIntervalMs, poll);
    poll();
  }

  /**
   * Health is asked even while direct deposit is off; the steps after it need a user id. Detection
   * is armed before the profile is refreshed, and after both calls the poll stops if the user id
   * has changed.
   */
  async #poll(emit: Emit): Promise<void> {
    const isHealthy = await this.#repository.checkHealth();
    emit(this.state.copyWith({ serviceDown: !isHealthy }));
    const userId = this.#userId;
    /** Whoever turned it off meanwhile wants nothing asked or saved. */
    const isOver = () => emit.isDone || this.#userId !== userId;
    if (!isHealthy || userId === null || isOver()) {
      return;
    }
    await this.#repository.armDetection(userId);
    if (isOver()) {
      return;
    }
    const profile = await this.#repository.refresh(userId);
    if (isOver()) {
      return;
    }
    if (!profile.ok) {
      // Other failures leave the state as it is, and the next tick tries again.
      if (isServiceDown(profile.failure)) {
        emit(this.state.copyWith({ serviceDown: true }));
      }
      return;
    }
    const { account, swaps } = profile.value;
    const recentSwaps = recentSettled(swaps);
    // An answer without addresses must not replace the account that is shown or stored; just the
    // swaps are taken from it.
    if (account.addresses.length === 0) {
      emit(this.state.copyWith({ recentSwaps, serviceDown: false }));
      return;
    }
    const saved = kept(this.#store.saveAccount(this.#zanoAddress, account));
    emit(this.state.copyWith({ account, recentSwaps, serviceDown: false }));
    await saved;
  }

  /** Null while direct deposit is off, and for an account without one. */
  get #userId(): string | null {
    // An empty user id becomes null too, so the poll has one value to test.
    const { account, phase } = this.state;
    return (phase === 'enabled' && account?.userId) || null;
  }
}

export const directDepositBlocToken = token<DirectDepositBloc>('DirectDepositBloc');

/**
 * A network failure or a status of 502 or 503 counts as an outage. A 500, for example, gives an
 * error message but leaves `serviceDown` false.
 */
function isServiceDown(failure: Failure): boolean {
  return (
    failure instanceof NetworkFailure ||
    (failure instanceof ServerFailure && (failure.statusCode === 502 || failure.statusCode === 503))
  );
}

/** The partner's reason, or what the client says in its place. */
function messageOf(failure: Failure): string {
  return [NetworkFailure, ServerFailure, ValidationFailure].some((kind) => failure instanceof kind)
    ? `${failure.message}`
    : failure.localizedMessage();
}

/** What isn't on the disk counts until the app ends, and is stored with the next preference. */
async function kept(write: Promise<void>): Promise<void> {
  // Catches the rejection, so callers can hold the promise and await it later without an unhandled
  // error.
  try {
    await write;
  } catch (error) {
    AppLogger.w(`DirectDeposit: the account could not be stored (${errorType(error)})`);
  }
}
