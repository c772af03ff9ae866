import type { CreateEngine } from './engine';

/**
 * The engines by name. Each is loaded in its own process only. Errors of its own that callers tell apart
 * belong into `wire/error_classes`.
 */
export const engineTable: Readonly<Record<string, () => Promise<CreateEngine>>> = {
  monero: async () => (await import('./monero/monero_engine')).createMoneroEngine,
  zano: async () => (await import('./zano/zano_engine')).createZanoEngine,
  zcash: async () => (await import('./zcash/zcash_engine')).createZcashEngine,
  ...(import.meta.env.MODE === 'test' && {
    echo: async () => (await import('./echo_engine')).createEchoEngine,
  }),
};
