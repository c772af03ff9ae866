import type { Bench } from './bench';
import { median } from './median';

const runs = 5;

const files = import.meta.glob<{ default: readonly Bench[] }>('./*.bench.ts');
printRow('', 'median', 'allowed');
for (const load of Object.values(files)) {
  for (const bench of (await load()).default) {
    const figures: number[] = [];
    while (figures.length < runs) {
      figures.push(await bench.run());
    }
    const figure = median(figures);
    const { name, unit, allowed } = bench;
    const isOver = allowed !== null && figure > allowed;
    printRow(name, `${Math.round(figure)} ${unit}`, allowed === null ? '' : `${allowed} ${unit}`, isOver);
  }
}

function printRow(name: string, measured: string, allowed: string, isOver = false): void {
  console.info(
    `${name.padEnd(48)}${measured.padStart(10)}${allowed.padStart(10)}${isOver ? '  too much' : ''}`,
  );
}
