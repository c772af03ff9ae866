import { defineConfig } from 'vitest/config';
import { sourceAlias } from './scripts/source_alias.mjs';

process.env.RIVEVIR_KEYRING = 'off';

/** Tests with Debian's `electrum`, which has to be installed. */
export default defineConfig({
  resolve: { alias: sourceAlias },
  test: {
    include: ['src/**/*.electrum.ts'],
    testTimeout: 60_000,
    expect: { poll: { timeout: 20_000, interval: 100 } },
  },
});
