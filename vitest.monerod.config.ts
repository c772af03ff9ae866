import { defineConfig } from 'vitest/config';
import { sourceAlias } from './scripts/source_alias.mjs';

process.env.RIVEVIR_KEYRING = 'off';

/** Tests with a real `monerod`, which has to be installed. They take minutes. */
export default defineConfig({
  resolve: { alias: sourceAlias },
  test: {
    include: ['{host,e2e}/**/*.monerod.ts'],
    globalSetup: 'e2e/driver/prepare.ts',
    testTimeout: 600_000,
    hookTimeout: 60_000,
    // A wallet looks for blocks every 10 s, and leaves a node that does not answer after half a minute.
    expect: { poll: { timeout: 120_000, interval: 500 } },
  },
});
