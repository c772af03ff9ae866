import { ChangeNotifier } from './change_notifier';
import { equalsInFull } from './equality';
import { reportUncaught } from './report_uncaught';
import { BroadcastStream, type Stream } from './stream';

/** Known to this module only, so that a `Bloc`'s state changes through its handlers' emitters alone. */
const change = Symbol('change');

/**
 * Holds the one immutable state of a screen. What is drawn reads `state` (`useBlocState`); what happens once
 * (navigation, snack bars, sounds) reacts to `stream`, which carries every state (`useBlocListener`).
 */
export abstract class StateHolder<State> extends ChangeNotifier {
  readonly #stream = new BroadcastStream<State>();
  #state: State;

  constructor(initialState: State) {
    super();
    this.#state = initialState;
  }

  get state(): State {
    return this.#state;
  }

  get stream(): Stream<State> {
    return this.#stream;
  }

  get isClosed(): boolean {
    return this.#stream.isClosed;
  }

  /** Ends all emissions. Override it to cancel timers and subscriptions first. */
  close(): void {
    this.#stream.close();
  }

  protected [change](state: State): void {
    if (this.isClosed || equalsInFull(this.#state, state)) {
      return;
    }
    this.#state = state;
    this.#stream.emit(state);
    this.notifyListeners();
  }
}

/** A state holder that is driven by its own methods. */
export abstract class Cubit<State> extends StateHolder<State> {
  /** Dropped when the state equals the current one or the holder is closed. */
  protected emit(state: State): void {
    this[change](state);
  }
}

export interface Emitter<State> {
  /** Dropped when the state equals the current one, the handler has returned or the holder is closed. */
  (state: State): void;
  /** True when nothing that is emitted here can arrive any more. */
  readonly isDone: boolean;
}

type EventClass<Event> = new (...args: never[]) => Event;
type Handler<Event, State> = (event: Event, emit: Emitter<State>) => Promise<void> | void;

/**
 * A state holder that is driven by events, each a `Value` class of its own:
 *
 *     class SendStarted extends Value {}
 *     class SendAmountChanged extends Value<{ text: string }> {}
 *     type SendEvent = SendStarted | SendAmountChanged;
 *
 *     class SendBloc extends Bloc<SendEvent, SendState> {
 *       constructor(getBalances: GetBalances) {
 *         super(SendState.initial);
 *         this.on(SendAmountChanged, ({ text }, emit) => emit(this.state.copyWith({ amountInput: text })));
 *         this.on(SendStarted, async (_, emit) => {
 *           const balances = await getBalances.call();
 *           emit(this.state.copyWith({ balances })); // `this.state` anew: it may have moved meanwhile
 *         });
 *       }
 *     }
 *
 * Handlers overlap. One that waits must return its promise: what is emitted after the return is dropped.
 */
export abstract class Bloc<Event extends object, State> extends StateHolder<State> {
  readonly #handlers = new Map<unknown, Handler<Event, State>>();

  /**
   * Runs the event's handler up to its first `await` before it returns, also when another handler adds the event.
   * Events for a closed holder are dropped.
   */
  add(event: Event): void {
    if (this.isClosed) {
      return;
    }
    const handler = this.#handlers.get(event.constructor);
    if (!handler) {
      throw new Error(`${this.constructor.name} has no handler for ${event.constructor.name}`);
    }
    void this.#run(handler, event);
  }

  protected on<E extends Event>(eventClass: EventClass<E>, handler: Handler<E, State>): void {
    if (this.#handlers.has(eventClass)) {
      throw new Error(`${this.constructor.name} has two handlers for ${eventClass.name}`);
    }
    this.#handlers.set(eventClass, (event, emit) => handler(event as E, emit));
  }

  async #run(handler: Handler<Event, State>, event: Event): Promise<void> {
    let hasReturned = false;
    const isDone = () => hasReturned || this.isClosed;
    const emit = (state: State) => {
      if (!isDone()) {
        this[change](state);
      }
    };
    try {
      const running = handler(
        event,
        Object.defineProperty(emit, 'isDone', { get: isDone }) as Emitter<State>,
      );
      if (running) {
        await running;
      }
    } catch (error) {
      reportUncaught(error);
    } finally {
      hasReturned = true;
    }
  }
}
