import { type ErrorRecord, errorFromRecord, errorToRecord } from '../wire/error_record';
import type { BackgroundJob } from './background_jobs';

/** How a job ended, as it comes back from its worker. */
export type JobOutcome =
  readonly [succeeded: true, output: unknown] | readonly [succeeded: false, error: ErrorRecord];

/** Runs the job here and passes its outcome on; `send` throws for values that can't be copied. */
export async function runJob<Input>(
  job: Pick<BackgroundJob<Input, unknown>, 'load'>,
  input: Input,
  send: (outcome: JobOutcome) => void,
): Promise<void> {
  try {
    const work = await job.load();
    send([true, await work(input)]);
  } catch (error) {
    const record = errorToRecord(error);
    try {
      send([false, record]);
    } catch {
      // One of its fields can't be copied; the error itself must still arrive.
      send([false, { ...record, fields: {} }]);
    }
  }
}

/** The job's output; throws its error. */
export function readOutcome<Output>(job: BackgroundJob<never, Output>, outcome: JobOutcome): Output {
  const [succeeded, value] = outcome;
  if (succeeded) {
    return value as Output;
  }
  const error = errorFromRecord(value);
  const ownClass = job.errors?.find(({ name }) => name === value.name);
  throw ownClass ? Object.setPrototypeOf(error, ownClass.prototype) : error;
}
