import { availableParallelism } from 'node:os';
import react from '@vitejs/plugin-react';
import { configDefaults, defineConfig } from 'vitest/config';
import type { Reporter } from 'vitest/node';
import { LongestFirst } from './scripts/longest_first.mjs';
import { sourceAlias } from './scripts/source_alias.mjs';

/** The runtime of the network that tests of Solana wallets use isn't made for Windows. */
const solanaTests = [
  'src/core/wallet/solana/**',
  'src/features/dapps/solana/**',
  'practice/solana/**',
  'practice/swaps/swaps_of_all_chains*',
  'src/features/swap/wallets_swap*',
  'e2e/{solana,staking,duress_payments}*',
];
const exclude = [...configDefaults.exclude, ...(process.platform === 'win32' ? solanaTests : [])];

// No test may write into the keyring of the person who runs it.
process.env.RIVEVIR_KEYRING = 'off';

/** The run's last line, in words that any reader of the output knows. */
const closingLine: Reporter = {
  onTestRunEnd(modules, unhandledErrors) {
    const count = { passed: 0, failed: unhandledErrors.length, skipped: 0, pending: 0 };
    for (const module of modules) {
      if (module.state() === 'pending' || module.state() === 'queued') {
        console.error(`Broken off: ${module.relativeModuleId}`);
      }
      count.failed += module.errors().length;
      for (const test of module.children.allTests()) {
        count[test.result().state] += 1;
      }
    }
    const skipped = count.skipped + count.pending;
    console.info(`${count.passed} passed, ${count.failed} failed${skipped ? `, ${skipped} skipped` : ''}`);
  },
};

export default defineConfig({
  test: {
    reporters: ['default', closingLine],
    sequence: { sequencer: LongestFirst },
    projects: [
      {
        plugins: [react()],
        resolve: { alias: sourceAlias },
        test: {
          name: 'unit',
          include: ['{src,host,practice,scripts}/**/*.test.{ts,tsx}'],
          exclude,
          setupFiles: [
            'scripts/end_hanging_tests.mjs',
            'scripts/await_late_code.mjs',
            'scripts/wait_patiently.mjs',
          ],
          // Only a test that hangs takes so long, however busy the machine is.
          testTimeout: 30_000,
          hookTimeout: 30_000,
          expect: { poll: { timeout: 10_000 } },
          sequence: { groupOrder: 0 },
        },
      },
      {
        resolve: { alias: sourceAlias },
        test: {
          name: 'app',
          include: ['e2e/**/*.test.ts'],
          exclude,
          globalSetup: 'e2e/driver/prepare.ts',
          setupFiles: 'scripts/end_hanging_tests.mjs',
          // The wallets that a test begins with may have to be made first, beside nine other tests.
          testTimeout: 240_000,
          hookTimeout: 60_000,
          expect: { poll: { timeout: 20_000 } },
          // They wait a part of their time, which the tests with real chains use that run beside them.
          maxWorkers: availableParallelism(),
          // After the unit tests, so that the browsers have the processor to themselves.
          sequence: { groupOrder: 1 },
        },
      },
    ],
  },
});
