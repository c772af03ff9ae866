import type { BackgroundJob, BackgroundJobs } from './background_jobs';
import { type JobOutcome, readOutcome, runJob } from './job_outcome';

/** Runs jobs in this thread. Values are copied on their way, as to and from a worker. */
export class FakeBackgroundJobs implements BackgroundJobs {
  async run<Input, Output>(
    job: BackgroundJob<Input, Output>,
    input: Input,
    signal?: AbortSignal,
  ): Promise<Output> {
    signal?.throwIfAborted();
    const copy = structuredClone(input);
    const outcome = await new Promise<JobOutcome>((resolve, reject) => {
      signal?.addEventListener('abort', () => reject(signal.reason), { once: true });
      void runJob(job, copy, (result) => resolve(structuredClone(result)));
    });
    return readOutcome(job, outcome);
  }
}
