/*
 * Splits a number of payment runs among Vitest projects that all include the same test file; the
 * provided values tell each project which share is its own. A reporter groups the results by the
 * first word of a test's name and prints failures as they come. The totals follow once Vitest has
 * closed.
 */
import { availableParallelism } from 'node:os';
import { fileURLToPath } from 'node:url';
import { startVitest } from 'vitest/node';
import { sourceAlias } from './source_alias.mjs';

// People pay and order while everything goes wrong. Prints what they were told and isn't so.
const usage =
  'npm run payments -- [runs] [chain, swaps, private-payments, sales or mixed-orders] [first seed]';
const [runs, what = '', firstSeed] = process.argv.slice(2);
const count = Number(runs ?? 100);
const seed = Number(firstSeed ?? 1);
// Text that is no number becomes NaN and fails here, as do zero runs and fractions. A seed may be
// zero or negative.
if (!(count > 0 && Number.isInteger(count) && Number.isInteger(seed))) {
  console.error(usage);
  process.exit(2);
}
const workers = Number(process.env.VITEST_MAX_WORKERS ?? availableParallelism());
/**
 * With 8 workers and 3 runs there are 3 shares, numbered 0 to 2, so no project is left without a
 * run.
 */
const shares = Math.min(workers, count);
process.env.RIVEVIR_KEYRING = 'off';

/** By chain or kind of order: all runs, and those that broke. */
const played = new Map();
let done = 0;
/** @type {import('vitest/node').Reporter} */
const reporter = {
  onTestCaseResult(test) {
    const { errors = [], state } = test.result();
    const [name = ''] = test.name.split(' ');
    const [all, broken] = played.get(name) ?? [0, 0];
    played.set(name, [all + 1, broken + (state === 'passed' ? 0 : 1)]);
    done += 1;
    if (state !== 'passed') {
      console.error(`\n${test.name} broke\n${errors.map(({ message }) => message).join('\n')}`);
    } else if (done % 10 === 0) {
      // When the tenth, twentieth or a later such run breaks, its failure is printed in place of
      // this line.
      console.info(`${done} runs`);
    }
  },
  onTestRunEnd(modules, unhandledErrors) {
    // Errors outside a test case, such as an import that fails, don't reach the handler above.
    for (const { message } of [...modules.flatMap((module) => module.errors()), ...unhandledErrors]) {
      console.error(message);
    }
  },
};
const vitest = await startVitest('test', [], {
  root: fileURLToPath(new URL('..', import.meta.url)),
  config: false,
  watch: false,
  reporters: [reporter],
  maxWorkers: workers,
  projects: Array.from({ length: shares }, (_, share) => ({
    resolve: { alias: sourceAlias },
    test: {
      name: `${share}`,
      include: ['e2e/payments/random_runs.test.ts'],
      testTimeout: 600_000,
      hookTimeout: 60_000,
      provide: { paymentRuns: { runs: count, what, firstSeed: seed, share, shares } },
    },
  })),
});
await vitest.close();
for (const [name, [all, broken]] of [...played].sort()) {
  console.info(`${name}: ${all} runs, ${broken} broken`);
}
