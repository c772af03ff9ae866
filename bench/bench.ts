/**
 * One figure of `npm run bench`. A file `bench/NAME.bench.ts` has a list of them as its default export, and the
 * table finds it by itself.
 */
export interface Bench {
  readonly name: string;
  readonly unit: string;
  /** The most that the figure may be; null where it only helps to read another one. */
  readonly allowed: number | null;
  /** Measures once. The table shows the median of several runs. */
  run(): Promise<number>;
}
