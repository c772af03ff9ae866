interface WorkLimits {
  /** So many pieces are under way at once. */
  readonly most: number;
  /** Whether an error says that it was too much for the server. */
  readonly isTooMuch: (error: unknown) => boolean;
}

/**
 * Works on all items, in their order. What was too much at once is done again with fewer beside it. The first other error
 * ends all.
 */
export async function workAtOnce<Item>(
  items: readonly Item[],
  work: (item: Item) => Promise<void>,
  { isTooMuch, most }: WorkLimits,
): Promise<void> {
  const waiting = items.map((item) => ({ item }));
  let workers = Math.min(most, items.length);
  const workOn = async () => {
    for (let next = waiting.shift(); next; next = waiting.shift()) {
      const isAlone = workers === 1;
      try {
        await work(next.item);
      } catch (error) {
        if (isAlone || !isTooMuch(error)) {
          waiting.length = 0;
          throw error;
        }
        waiting.unshift(next);
        if (workers > 1) {
          break;
        }
      }
    }
    workers -= 1;
  };
  await Promise.all(Array.from({ length: workers }, workOn));
}
