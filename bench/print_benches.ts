import type { Bench } from './bench';
import { median } from './median';

const runs = 5;

/** Parts of file names: `npm run bench -- solana`. Without any all are run. */
const wanted = process.argv.slice(2);

const files = Object.entries(import.meta.glob<{ default: readonly Bench[] }>('./*.bench.ts'))
  .filter(([file]) => wanted.length === 0 || wanted.some((part) => file.includes(part)))
  .map(([, load]) => load);
printRow('', 'median', 'allowed');
for (const load of files) {
  for (const bench of (await load()).default) {
    const figures: number[] = [];
    while (figures.length < runs) {
      figures.push(await bench.run());
    }
    const figure = median(figures);
    const { name, unit, allowed } = bench;
    const isOver = allowed !== null && figure > allowed;
    if (isOver) {
      process.exitCode = 1;
    }
    printRow(name, `${Math.round(figure)} ${unit}`, allowed === null ? '' : `${allowed} ${unit}`, isOver);
  }
}

function printRow(name: string, measured: string, allowed: string, isOver = false): void {
  console.info(
    `${name.padEnd(48)}${measured.padStart(10)}${allowed.padStart(10)}${isOver ? '  too much' : ''}`,
  );
}
