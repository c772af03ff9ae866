/*
 * Pairs each job's name with a loader that imports the work when called; payJob also lists its
 * error class.
 */
import { RefusedPayment } from './refused_payment';

export const payJob = {
  name: 'pay',
  load: async () => (await import('./work')).pay,
  errors: [RefusedPayment],
};

export const spinJob = { name: 'spin', load: async () => (await import('./work')).spin };

export const crashJob = { name: 'crash', load: async () => (await import('./work')).crash };
