import type { DataHold } from '../services/host_service';

/** A data folder that no other host will ever take. */
export const ownFolder: DataHold = { confirm: async () => {}, lost: new Promise(() => {}) };
