/*
 * Runs inside the worker: a message brings a job's name and input, the job is looked up among the
 * exports of the job files, and its outcome is posted back.
 */
import type { BackgroundJob } from './background_jobs';
import { runJob } from './job_outcome';

type Job = BackgroundJob<unknown, unknown>;

const files = import.meta.glob<Record<string, Job>>('/src/**/*_job.ts', { eager: true });
const jobs = Object.values(files).flatMap((file) => Object.values(file));

addEventListener('message', ({ data: [name, input] }: MessageEvent<[string, unknown]>) => {
  // The lookup happens inside `load`, so that an unknown name travels back as a failed outcome
  // like any other error.
  const load = async () => {
    const job = jobs.find((candidate) => candidate.name === name);
    if (!job) {
      throw new Error(`No file "…_job.ts" exports the job "${name}".`);
    }
    return job.load();
  };
  void runJob({ load }, input, (outcome) => postMessage(outcome));
});
