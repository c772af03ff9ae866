import { Bloc, type Emitter } from '#/toolkit/bloc';
import type { Cancel } from '#/toolkit/cancel';
import type { ScreenSession } from './screen_session';

/** What a handler lends to its helpers. */
export interface StateScope<State> {
  /** As it is now, also after a wait. */
  readonly state: State;
  /** Does nothing once the session has ended: no late answer gets onto the screen of another wallet. */
  change(changes: Partial<State>): void;
}

interface Copyable<State> {
  copyWith(changes: Partial<State>): State;
}

/** The state holder of a screen that speaks of the open wallet and ends with its session. */
export abstract class SessionBloc<Event extends object, State extends Copyable<State>> extends Bloc<
  Event,
  State
> {
  readonly #session: Pick<ScreenSession, 'isActive' | 'leave'>;
  readonly #cancelSubscriptions: Cancel[] = [];

  constructor(initialState: State, session: Pick<ScreenSession, 'isActive' | 'leave'>) {
    super(initialState);
    this.#session = session;
  }

  /** Does nothing once the session has ended. */
  override add(event: Event): void {
    if (this.#session.isActive) {
      super.add(event);
    }
  }

  override close(): void {
    this.#session.leave();
    this.release();
    for (const cancel of this.#cancelSubscriptions) {
      cancel();
    }
    super.close();
  }

  /** Ends what still runs for the screen, which has left its session by then. */
  protected abstract release(): void;

  /** Ends these subscriptions with the screen. */
  protected keep(...subscriptions: readonly Cancel[]): void {
    this.#cancelSubscriptions.push(...subscriptions);
  }

  protected lend(emit: Emitter<State>): StateScope<State> {
    const current = () => this.state;
    return {
      get state() {
        return current();
      },
      change: (changes) => {
        if (this.#session.isActive) {
          emit(this.state.copyWith(changes));
        }
      },
    };
  }
}
