/*
 * Drives small blocs and a cubit through overlapping, late and failing work. `Form` takes three
 * kinds of events; `Left` carries its handler's body with it, so that a test can decide when to
 * emit, wait or throw. States reach the listeners of `stream` later than `state` changes, which is
 * why the tests wait with `settled` before they look at what was heard.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { Bloc, Cubit, type Emitter } from './bloc';
import { Value } from './value';

class Loaded extends Value<{ from: string; answer: Promise<string> }> {}
class Typed extends Value<{ text: string }> {}
class Left extends Value<{ run: (emit: Emitter<State>) => void | Promise<void> }> {}
class Unknown extends Value<{ text: string; other: string }> {}

class State extends Value<{ text: string; loaded: readonly string[]; phrase: string }> {
  /**
   * `equals` skips this field, but a state holder compares in full, so a change of the phrase
   * alone still counts.
   */
  static override readonly secretFields = ['phrase'];
}

class Form extends Bloc<Loaded | Typed | Left, State> {
  constructor() {
    super(new State({ text: '', loaded: [], phrase: '' }));
    this.on(Typed, ({ text }, emit) => emit(this.state.copyWith({ text })));
    this.on(Loaded, async ({ from, answer }, emit) => {
      emit(this.state.copyWith({ text: `loading ${from}` }));
      const value = await answer;
      // The state is read anew after the wait. One kept from before it would undo what other
      // handlers emitted meanwhile.
      emit(this.state.copyWith({ loaded: [...this.state.loaded, value] }));
    });
    // The result of `run` is returned, so a promise keeps the emitter open until it settles.
    this.on(Left, ({ run }, emit) => run(emit));
  }
}

/**
 * A timer fires only after the promise callbacks that are already due, so whole chains of them
 * have run by then.
 */
const settled = () => new Promise((resolve) => setTimeout(resolve));

afterEach(() => {
  vi.unstubAllGlobals();
});

test('handlers start at once and overlap', async () => {
  const form = new Form();
  const slow = Promise.withResolvers<string>();
  const fast = Promise.withResolvers<string>();
  const texts: string[] = [];
  form.stream.listen(({ text, loaded }) => texts.push([text, ...loaded].join()));

  form.add(new Loaded({ from: 'slow', answer: slow.promise }));
  expect(form.state.text).toBe('loading slow');
  form.add(new Loaded({ from: 'fast', answer: fast.promise }));
  form.add(new Typed({ text: 'typed' }));
  fast.resolve('fast');
  await settled();
  slow.resolve('slow');
  await settled();
  // 'slow' is added first but answered last: its handler finds 'typed' and 'fast' in the state and
  // appends to them.
  expect(texts).toEqual(['loading slow', 'loading fast', 'typed', 'typed,fast', 'typed,fast,slow']);
});

test('nothing is emitted by a handler that has returned', async () => {
  const form = new Form();
  const emitters: Emitter<State>[] = [];
  const lateState = form.state.copyWith({ text: 'late' });
  form.add(
    new Left({
      run: (emit) => {
        emitters.push(emit);
        // `run` returns nothing, so the emitter is done before `add` returns, and this callback
        // comes too late.
        void Promise.resolve().then(() => emit(lateState));
      },
    }),
  );
  form.add(
    new Left({
      run: async (emit) => {
        emitters.push(emit);
        await settled();
        expect(emit.isDone).toBe(false);
      },
    }),
  );
  expect(emitters.map(({ isDone }) => isDone)).toEqual([true, false]);
  await settled();
  await settled();
  expect(emitters.map(({ isDone }) => isDone)).toEqual([true, true]);
  // The second handler has returned by now as well, so its emitter drops the state too.
  emitters[1]?.(lateState);
  expect(form.state.text).toBe('');
});

test('after close nothing changes, and nobody fails for trying', async () => {
  const form = new Form();
  const answer = Promise.withResolvers<string>();
  const log: string[] = [];
  form.add(new Loaded({ from: 'node', answer: answer.promise }));
  await settled();
  // Listening starts after 'loading node' was delivered, so the log holds only what comes from
  // here on.
  form.stream.listen(
    ({ text }) => log.push(text),
    () => log.push('done'),
  );
  form.close();
  // A second close is harmless: 'done' is logged once.
  form.close();
  answer.resolve('late');
  form.add(new Typed({ text: 'late' }));
  await settled();
  expect(form.state).toMatchObject({ text: 'loading node', loaded: [] });
  expect(log).toEqual(['done']);
});

test('an equal state is not emitted again, a state that differs in a secret is', async () => {
  const form = new Form();
  const states: State[] = [];
  form.stream.listen((state) => states.push(state));
  // The text is '' already, so this state equals the current one and leaves no entry in `states`.
  form.add(new Typed({ text: '' }));
  form.add(new Left({ run: (emit) => emit(form.state.copyWith({ phrase: 'zoo' })) }));
  form.add(new Left({ run: (emit) => emit(form.state.copyWith({ phrase: '' })) }));
  await settled();
  expect(states.map(({ phrase }) => phrase)).toEqual(['zoo', '']);
});

test('errors of handlers are reported, whether thrown before or after a wait', async () => {
  const reportError = vi.fn();
  vi.stubGlobal('reportError', reportError);
  const form = new Form();
  const early = new Error('early');
  const late = new Error('late');
  form.add(
    new Left({
      run: () => {
        throw early;
      },
    }),
  );
  // The handler awaits the rejected promise within `add`, so the rejection is caught there and
  // reported as `late`.
  form.add(new Loaded({ from: 'node', answer: Promise.reject(late) }));
  await settled();
  expect(reportError.mock.calls).toEqual([[early], [late]]);
});

test('an event without a handler names both classes', () => {
  // The lookup fails before the handler's run begins, so this error reaches the caller of `add`
  // and is not reported.
  expect(() => new Form().add(new Unknown({ text: '', other: '' }))).toThrow(
    'Form has no handler for Unknown',
  );
});

test('a cubit drops what a late callback emits after close', () => {
  class Counter extends Cubit<number> {
    increase(): void {
      this.emit(this.state + 1);
    }
  }
  const counter = new Counter(0);
  counter.increase();
  counter.close();
  // The state would become 2, but a closed holder ignores it without an error.
  counter.increase();
  expect(counter.state).toBe(1);
});
