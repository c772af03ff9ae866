/*
 * Runs each job in a worker of its own, which gets the job's name and input and posts back one
 * outcome. Whichever comes first settles the call: the outcome, a worker error or the caller's
 * abort. The worker is terminated in every case.
 */
import { type BackgroundJob, type BackgroundJobs, JobWorkerError } from './background_jobs';
import { type JobOutcome, readOutcome } from './job_outcome';

export class WebBackgroundJobs implements BackgroundJobs {
  async run<Input, Output>(
    job: BackgroundJob<Input, Output>,
    input: Input,
    signal?: AbortSignal,
  ): Promise<Output> {
    signal?.throwIfAborted();
    const worker = new Worker(new URL('./job_worker.ts', import.meta.url), {
      type: 'module',
      name: job.name,
    });
    // Takes the abort listener off the caller's signal when the call is over; a signal that serves
    // many calls would otherwise collect them.
    const ended = new AbortController();
    try {
      const outcome = await new Promise<JobOutcome>((resolve, reject) => {
        worker.onmessage = ({ data }) => resolve(data);
        worker.onerror = (event) => {
          // Else the page reports it as an error of its own that nobody caught.
          event.preventDefault();
          reject(new JobWorkerError(event.message ?? `The worker of "${job.name}" could not be loaded.`));
        };
        worker.onmessageerror = () => reject(new JobWorkerError(`The outcome of "${job.name}" was lost.`));
        signal?.addEventListener('abort', () => reject(signal.reason), { signal: ended.signal });
        // An input that can't be copied throws here, which rejects the promise, and `finally`
        // still ends the worker.
        worker.postMessage([job.name, input]);
      });
      return readOutcome(job, outcome);
    } finally {
      ended.abort();
      worker.terminate();
    }
  }
}
