/**
 * Heavy work off the drawing thread: one worker a call, plain values in and out, the worker ends with it.
 * Rejects with the job's own error, with the signal's reason, or with a `JobWorkerError`.
 */
export interface BackgroundJobs {
  run<Input, Output>(job: BackgroundJob<Input, Output>, input: Input, signal?: AbortSignal): Promise<Output>;
}

/**
 * Workers find a job by its name among the exports of all files `…_job.ts`. Such a file only loads the work:
 *
 *     export const signSendJob = {
 *       name: 'signSend',
 *       load: async () => (await import('./sign_send')).signSend,
 *       errors: [TransactionException],
 *     };
 *
 *     const signed = await jobs.run(signSendJob, { seed, outputs });
 */
export interface BackgroundJob<Input, Output> {
  readonly name: string;
  load(): Promise<(input: Input) => Output | Promise<Output>>;
  /** Classes that errors of this job keep, beside those of the language and the device. */
  readonly errors?: readonly { readonly name: string; readonly prototype: Error }[];
}

/** The worker couldn't be loaded, or ended before the job had an outcome. */
export class JobWorkerError extends Error {
  override readonly name = 'JobWorkerError';
}
