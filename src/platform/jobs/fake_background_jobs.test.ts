/*
 * Checks what the fake shares with a real worker: values are copied on the way in and out, a
 * failing job rejects with its own class, and an aborted signal ends the wait.
 */
import { expect, test } from 'vitest';
import { FakeBackgroundJobs } from './fake_background_jobs';

class LockedError extends Error {
  override readonly name = 'LockedError';
  readonly retry = () => {};
  /** A field that can't be copied. */
  readonly holder = { release: () => {} };
}

const jobs = new FakeBackgroundJobs();

test('values that cannot be copied are refused, but an error arrives without them', async () => {
  const giveFunction = { name: 'give', load: async () => () => ({ callBack() {} }) };
  // The copy fails inside `send`, after the job succeeded, so `runJob` turns that failure into the
  // job's error.
  await expect(jobs.run(giveFunction, null)).rejects.toMatchObject({ name: 'DataCloneError' });

  const fail = {
    name: 'fail',
    load: async () => () => Promise.reject(new LockedError('in use')),
    errors: [LockedError],
  };
  const error = await jobs.run(fail, null).catch((reason) => reason);
  expect(error).toBeInstanceOf(LockedError);
  // `holder` is gone because the outcome is sent a second time with empty `fields`; the class
  // comes back through `errors`.
  expect([String(error), error.holder]).toEqual(['LockedError: in use', undefined]);
});

test('a cancelled job is not waited for', async () => {
  const stop = new AbortController();
  const hang = { name: 'hang', load: async () => () => new Promise<never>(() => {}) };
  const run = jobs.run(hang, null, stop.signal);
  stop.abort(new LockedError('not needed'));
  await expect(run).rejects.toThrow('not needed');
  // This signal is aborted already and fires no further event, so only the check at the start of
  // `run` can reject.
  await expect(jobs.run(hang, null, stop.signal)).rejects.toThrow('not needed');
});
