/** One figure of `npm run bench`. A file `bench/NAME.bench.ts` has a list of them as its default export. */
export interface Bench {
  readonly name: string;
  readonly unit: string;
  readonly allowed: number;
  /** Measures once. The table shows the median of several runs. */
  run(): Promise<number>;
}
