/*
 * Runs the benches whose lists are wanted, one after another, and prints a row for each. The
 * figure is the median of five runs. A figure above its limit, or an unknown name, sets the exit
 * code to 1.
 */
import type { Bench } from './bench';
import { median } from './median';

const runs = 5;

/**
 * The glob gives functions that load, so a list that isn't wanted is never imported.
 * "./home.bench.ts" becomes "home".
 */
const lists = Object.entries(import.meta.glob<{ default: readonly Bench[] }>('./*.bench.ts')).map(
  ([file, load]) => ({ name: file.slice('./'.length, -'.bench.ts'.length), load }),
);

/** Parts of their names: `npm run bench -- solana`. Without any all are run. */
const wanted = process.argv.slice(2);
/**
 * A part may fit several lists: "send" takes both `send` and `send_review`. One part that fits
 * none stops the whole run.
 */
const unknown = wanted.filter((part) => !lists.some(({ name }) => name.includes(part)));

if (unknown.length > 0) {
  console.error(`No list is called "${unknown.join(' ')}". These are there:
  ${lists.map(({ name }) => name).join('\n  ')}`);
  process.exitCode = 1;
} else {
  printRow('', 'median', 'allowed');
  for (const { name, load } of lists) {
    if (wanted.length === 0 || wanted.some((part) => name.includes(part))) {
      await run(await load());
    }
  }
}

async function run({ default: benches }: { readonly default: readonly Bench[] }): Promise<void> {
  for (const bench of benches) {
    const figures: number[] = [];
    while (figures.length < runs) {
      figures.push(await bench.run());
    }
    const figure = median(figures);
    const { name, unit, allowed } = bench;
    // Compares the unrounded figure: 8.4 ms is too much for 8 ms, though the row shows 8.
    const isOver = allowed !== null && figure > allowed;
    if (isOver) {
      process.exitCode = 1;
    }
    printRow(name, `${Math.round(figure)} ${unit}`, allowed === null ? '' : `${allowed} ${unit}`, isOver);
  }
}

function printRow(name: string, measured: string, allowed: string, isOver = false): void {
  // Longer names aren't cut and push their columns to the right.
  console.info(
    `${name.padEnd(48)}${measured.padStart(10)}${allowed.padStart(10)}${isOver ? '  too much' : ''}`,
  );
}
