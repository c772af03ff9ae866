/*
 * Checks who is called when the set of listeners changes during a notification, and when a
 * `ValueNotifier` stays silent. `Session` only makes the protected `notifyListeners` reachable.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { ChangeNotifier, ValueNotifier } from './change_notifier';

class Session extends ChangeNotifier {
  change(): void {
    this.notifyListeners();
  }
}

afterEach(() => {
  vi.unstubAllGlobals();
});

test('listeners may cancel, join and throw while they are called', () => {
  const reportError = vi.fn();
  vi.stubGlobal('reportError', reportError);
  const session = new Session();
  const log: string[] = [];
  const fault = new Error('listener');
  const cancelFirst = session.addListener(() => {
    log.push('first');
    cancelFirst();
    // Declared further down, but assigned by the time `change` runs this listener.
    cancelSecond();
    session.addListener(() => log.push('fourth'));
    throw fault;
  });
  const cancelSecond = session.addListener(() => log.push('second'));
  session.addListener(() => log.push('third'));

  session.change();
  // The round goes over a copy of first, second and third: second is skipped as cancelled, fourth
  // is not in the copy, and the error doesn't keep third from its turn.
  expect(log).toEqual(['first', 'third']);
  expect(reportError).toHaveBeenCalledExactlyOnceWith(fault);

  session.change();
  expect(log).toEqual(['first', 'third', 'third', 'fourth']);
});

test('one function added twice is two listeners with a cancel each', () => {
  const session = new Session();
  const listener = vi.fn();
  const cancel = session.addListener(listener);
  session.addListener(listener);
  cancel();
  // Each cancel removes its own entry, so repeating it leaves the other listener in place.
  cancel();
  session.change();
  expect(listener).toHaveBeenCalledOnce();
});

test('an equal value is no change', () => {
  const sizes = new ValueNotifier([1, 2]);
  const listener = vi.fn();
  sizes.addListener(listener);
  // A new list with the same content: equality goes by content here, not by identity.
  sizes.value = [1, 2];
  expect(listener).not.toHaveBeenCalled();
  sizes.value = [1, 2, 3];
  expect(listener).toHaveBeenCalledOnce();
});
