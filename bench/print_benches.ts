import type { Bench } from './bench';

const runs = 7;

const files = import.meta.glob<{ default: readonly Bench[] }>('./*.bench.ts');
const rows: object[] = [];
for (const load of Object.values(files)) {
  for (const bench of (await load()).default) {
    const figures: number[] = [];
    while (figures.length < runs) {
      figures.push(await bench.run());
    }
    rows.push({
      what: bench.name,
      measured: `${Math.round(median(figures))} ${bench.unit}`,
      allowed: `${bench.allowed} ${bench.unit}`,
    });
  }
}
console.table(rows);

function median(figures: readonly number[]): number {
  return figures.toSorted((a, b) => a - b)[Math.floor(figures.length / 2)] ?? Number.NaN;
}
