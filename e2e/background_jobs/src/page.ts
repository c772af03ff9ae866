export { JobWorkerError } from '#/platform/jobs/background_jobs';
export { WebBackgroundJobs } from '#/platform/jobs/web_background_jobs';
export * from './payment_job';
export { RefusedPayment } from './refused_payment';
