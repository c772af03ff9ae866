/*
 * Pins down when BroadcastStream delivers and to whom. The tests emit, cancel or close
 * synchronously, look at a log, then let the queued microtasks run and look again. The order in
 * that log is the contract that callers of the stream build on.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { BroadcastStream } from './stream';

/**
 * A timeout fires only after the microtask queue is empty, including microtasks that were queued
 * by other microtasks, so chained emissions are through as well.
 */
const delivered = () => new Promise((resolve) => setTimeout(resolve));

afterEach(() => {
  vi.unstubAllGlobals();
});

test('emissions made by a listener reach every listener after the value that caused them', async () => {
  const stream = new BroadcastStream<number>();
  const first: number[] = [];
  const second: number[] = [];
  stream.listen((value) => {
    first.push(value);
    if (value < 3) {
      // This queues another microtask, so the second listener gets 1 before anyone gets 2.
      stream.emit(value + 1);
    }
  });
  stream.listen((value) => second.push(value));

  stream.emit(1);
  expect(first, 'no listener runs inside the emitting code').toEqual([]);
  await delivered();
  expect(first).toEqual([1, 2, 3]);
  expect(second).toEqual([1, 2, 3]);
});

test('a cancel takes effect at once, a new listener with the next emission', async () => {
  const stream = new BroadcastStream<string>();
  const log: string[] = [];
  const cancelFirst = stream.listen((value) => {
    log.push(`first ${value}`);
    cancelFirst();
    cancelSecond();
    stream.listen((later) => log.push(`third ${later}`));
  });
  const cancelSecond = stream.listen((value) => log.push(`second ${value}`));

  stream.emit('a');
  // Both emissions have noted their listeners before any of them runs. When 'b' is delivered, the
  // first two are cancelled and the third was not yet there when 'b' was emitted.
  stream.emit('b');
  await delivered();
  expect(log).toEqual(['first a']);

  stream.emit('c');
  await delivered();
  expect(log).toEqual(['first a', 'third c']);
});

test('closing lets earlier values through, drops later ones and tells every listener once, late ones too', async () => {
  const stream = new BroadcastStream<number>();
  const log: unknown[] = [];
  stream.listen(
    (value) => log.push(value),
    () => log.push('done'),
  );
  stream.emit(1);
  stream.close();
  stream.emit(2);
  stream.close();
  await delivered();
  expect(log).toEqual([1, 'done']);

  stream.listen(
    () => log.push('never'),
    () => log.push('late done'),
  );
  // The end reaches a late listener in a microtask too, so a cancel in the same turn still
  // prevents it.
  stream.listen(
    () => {},
    () => log.push('never'),
  )();
  await delivered();
  expect(log).toEqual([1, 'done', 'late done']);
});

test('a listener that throws is reported and keeps nobody from the value', async () => {
  const reportError = vi.fn();
  // With this stub reportUncaught hands the error over here instead of throwing it in a microtask
  // of its own.
  vi.stubGlobal('reportError', reportError);
  const stream = new BroadcastStream<number>();
  const seen: number[] = [];
  const fault = new Error('listener');
  stream.listen(() => {
    throw fault;
  });
  stream.listen((value) => seen.push(value));

  stream.emit(1);
  stream.emit(2);
  await delivered();
  expect(seen).toEqual([1, 2]);
  expect(reportError.mock.calls).toEqual([[fault], [fault]]);
});
