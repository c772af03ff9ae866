import { defineConfig } from 'vitest/config';
import { sourceAlias } from './scripts/source_alias.mjs';

process.env.RIVEVIR_KEYRING = 'off';

/** Tests over folders that Debian's `syncthing`, which has to be installed, keeps in step. */
export default defineConfig({
  resolve: { alias: sourceAlias },
  test: {
    include: ['{host,e2e}/**/*.syncthing.ts'],
    testTimeout: 60_000,
    hookTimeout: 60_000,
    expect: { poll: { timeout: 30_000, interval: 100 } },
  },
});
