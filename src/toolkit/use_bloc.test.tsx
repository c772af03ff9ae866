// @vitest-environment happy-dom
import { act, cleanup, render } from '@testing-library/react';
import { Activity, lazy, StrictMode, Suspense } from 'react';
import { afterEach, expect, test, vi } from 'vitest';
import { Cubit } from './bloc';
import { ValueNotifier } from './change_notifier';
import { useBloc } from './use_bloc';
import { useBlocListener } from './use_bloc_listener';
import { useBlocState } from './use_bloc_state';
import { useListenable } from './use_listenable';
import { Value } from './value';

class State extends Value<{ count: number; names: readonly string[] }> {}

class Counter extends Cubit<State> {
  /**
   * Lists the holders of discarded renders too, which can't be reached through the page.
   */
  static made: Counter[] = [];

  constructor() {
    super(new State({ count: 0, names: ['a', 'b', 'c'] }));
    Counter.made.push(this);
  }

  count(to: number): void {
    this.emit(this.state.copyWith({ count: to }));
  }

  rename(names: readonly string[]): void {
    this.emit(this.state.copyWith({ names }));
  }
}

afterEach(() => {
  cleanup();
  vi.useRealTimers();
  // The list is static and would carry over into the next test.
  Counter.made = [];
});

function Page({ log }: { log: string[] }) {
  const counter = useBloc(
    () => new Counter(),
    (holder) => {
      log.push('start');
      holder.count(1);
    },
  );
  const count = useBlocState(counter, (state) => state.count);
  // The subscription is made in an insertion effect, before the layout effect that runs the start
  // callback. That is why the change from 0 to 1 is heard.
  useBlocListener(counter, (state, previous) => log.push(`${previous.count} to ${state.count}`));
  return <p>{count}</p>;
}

test.each([
  ['plain', (page: React.ReactNode) => page],
  ['strict', (page: React.ReactNode) => <StrictMode>{page}</StrictMode>],
])('a page owns one holder for its life and hears every state (%s mode)', async (_, wrap) => {
  const log: string[] = [];
  const page = await act(async () => render(wrap(<Page log={log} />)));
  expect(page.container.textContent).toBe('1');
  expect(log).toEqual(['start', '0 to 1']);

  const [counter, ...others] = Counter.made;
  // Strict mode calls the component function twice, yet the ref in useBloc must lead to a single
  // Counter.
  expect(others).toEqual([]);
  await act(async () => {
    // Three changes in one batch: the page needs to draw only the last, while the listener has to
    // hear all three.
    counter?.count(2);
    counter?.count(3);
    counter?.count(2);
  });
  expect(page.container.textContent).toBe('2');
  expect(log.slice(2)).toEqual(['1 to 2', '2 to 3', '3 to 2']);
  expect(counter?.isClosed).toBe(false);

  // Nothing is awaited between this change and the unmount, so the listener is gone before the 4
  // can reach it. The log stays at five entries: the start and four changes.
  counter?.count(4);
  await act(async () => page.unmount());
  expect(counter?.isClosed).toBe(true);
  expect(log, 'a page that is gone reacts to nothing').toHaveLength(5);
});

test('a hidden page keeps its holder and still hears it', async () => {
  const log: string[] = [];
  const shown = (mode: 'visible' | 'hidden') => (
    <Activity mode={mode}>
      <Page log={log} />
    </Activity>
  );
  const page = await act(async () => render(shown('visible')));
  await act(async () => page.rerender(shown('hidden')));
  // Hiding ends layout and passive effects but not insertion effects, so the listener hears the 7
  // while the page is hidden.
  await act(async () => Counter.made[0]?.count(7));
  await act(async () => page.rerender(shown('visible')));
  expect(page.container.textContent).toBe('7');
  // Layout effects run again when the page is shown, but isStarted keeps the start callback from
  // running twice.
  expect(log).toEqual(['start', '0 to 1', '1 to 7']);
  expect(Counter.made).toHaveLength(1);
});

test('holders of renders that React threw away are closed, the one in the page is not', async () => {
  // Only the timeouts are faked, so the mount limit in useBloc can be run out by hand while
  // microtasks stay real.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const log: string[] = [];
  const module = Promise.withResolvers<{ default: () => null }>();
  // Until its module is there, this child suspends the first render. React drops that render
  // together with its refs, so Page makes another Counter when it is tried again.
  const Scanner = lazy(() => module.promise);
  const page = await act(async () =>
    render(
      <Suspense>
        <Page log={log} />
        <Scanner />
      </Suspense>,
    ),
  );
  await act(async () => module.resolve({ default: () => null }));
  expect(page.container.textContent).toBe('1');
  expect(Counter.made.length).toBeGreaterThan(1);

  // Well past the 10,000 ms after which useBloc closes a holder that never got into the page. The
  // mounted one called its timer off in its insertion effect.
  vi.advanceTimersByTime(60_000);
  // The one holder left open has count 1, so the start callback ran for it.
  expect(Counter.made.filter(({ isClosed }) => !isClosed).map(({ state }) => state.count)).toEqual([1]);
  expect(log).toEqual(['start', '0 to 1']);
});

interface NamesProps {
  counter: Counter;
  limit: ValueNotifier<number>;
  renders: string[];
}

function Names({ counter, limit, renders }: NamesProps) {
  const max = useListenable(limit, ({ value }) => value);
  // The slice is a new array at each read. Without the comparison by content in useListenable,
  // React would take each read for a change.
  const names = useBlocState(counter, (state) => state.names.slice(0, max));
  renders.push(names.join());
  return null;
}

test('a component renders only for changes of what it reads, even when that is computed anew', async () => {
  const counter = new Counter();
  const limit = new ValueNotifier(2);
  const renders: string[] = [];
  await act(async () => render(<Names counter={counter} limit={limit} renders={renders} />));
  await act(async () => counter.count(5));
  // Only the third name differs, and with a limit of 2 the selected part is still a,b: no render.
  await act(async () => counter.rename(['a', 'b', 'other']));
  expect(renders).toEqual(['a,b']);
  await act(async () => counter.rename(['x', 'y', 'z']));
  await act(async () => {
    // The new limit renders the component, and the selection then reads with max 1, which gives x.
    limit.value = 1;
  });
  expect(renders).toEqual(['a,b', 'x,y', 'x']);
});
