import { fileURLToPath } from 'node:url';
import { defineConfig } from 'vitest/config';

process.env.RIVEVIR_KEYRING = 'off';

/** Tests with Debian's `electrum`, which has to be installed. */
export default defineConfig({
  resolve: { alias: { '#/': fileURLToPath(new URL('./src/', import.meta.url)) } },
  test: {
    include: ['src/**/*.electrum.ts'],
    testTimeout: 60_000,
    expect: { poll: { timeout: 20_000, interval: 100 } },
  },
});
