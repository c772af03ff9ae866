interface PathFind {
  readonly balance: bigint;
  /** How many transactions speak for this path. */
  readonly transactionCount: number;
}

/** The path with the most money, then the one with the most transactions; in doubt the first one. */
export function richestPath<Path extends string>(
  paths: readonly [Path, ...Path[]],
  finds: ReadonlyMap<Path, PathFind>,
): Path {
  let [best] = paths;
  let most: PathFind = { balance: 0n, transactionCount: 0 };
  for (const path of paths) {
    const find = finds.get(path);
    if (find && isRicher(find, most)) {
      best = path;
      most = find;
    }
  }
  return best;
}

function isRicher(one: PathFind, other: PathFind): boolean {
  return one.balance === other.balance
    ? one.transactionCount > other.transactionCount
    : one.balance > other.balance;
}
